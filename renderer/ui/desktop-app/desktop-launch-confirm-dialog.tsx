import { Download } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { openInNewTab } from '@/core/page/new-tab'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { useDesktopAppName, useDesktopInstallerUrl } from '../branding/use-partner-branding'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { Modal } from '../dialog/modal'
import type { ModalDialogProps } from '../dialog/modal-dialog'
import styles from './desktop-launch-confirm-dialog.module.css'
import type { DesktopAppLaunch } from './use-desktop-app-launch'

interface DesktopLaunchConfirmDialogProps extends Pick<ModalDialogProps, 'finalFocusEl'> {
  launchConfirm: DesktopAppLaunch
  /** Called when the user confirms that the desktop app has opened. The caller has to close the dialog. */
  onConfirmed: () => void
  confirmHint?: string
  title?: string
}

export function DesktopLaunchConfirmDialog({
  launchConfirm,
  onConfirmed,
  confirmHint,
  title,
  ...focus
}: DesktopLaunchConfirmDialogProps) {
  const { t } = useTranslation()
  const appName = useDesktopAppName()
  const installerUrl = useDesktopInstallerUrl()
  const { step, retry, markNotOpened, close } = launchConfirm
  const shownStep = useLastNonEmpty(step)

  const hasFailed = shownStep === 'notOpened'
  return (
    <Modal
      {...focus}
      open={step !== undefined}
      onClose={close}
      closeOnInteractOutside={false}
      maxWidth="30rem"
      title={title ?? t('profileSettings.desktopApp.testLaunch.title')}
      footer={
        hasFailed ? (
          <>
            <VantriButton variant={ButtonVariant.Default_100} onClick={close}>
              {t('profileSettings.desktopApp.testLaunch.close')}
            </VantriButton>
            <VantriButton variant={ButtonVariant.Default_200} onClick={retry}>
              {t('profileSettings.desktopApp.testLaunch.tryAgain')}
            </VantriButton>
            <VantriButton
              variant={ButtonVariant.Brand}
              leftIcon={Download}
              onClick={() => openInNewTab(installerUrl)}
            >
              {t('profileSettings.downloadApp')}
            </VantriButton>
          </>
        ) : (
          <>
            <VantriButton variant={ButtonVariant.Default_100} onClick={markNotOpened}>
              {t('profileSettings.desktopApp.testLaunch.no')}
            </VantriButton>
            <VantriButton variant={ButtonVariant.Brand} onClick={onConfirmed}>
              {t('profileSettings.desktopApp.testLaunch.yes')}
            </VantriButton>
          </>
        )
      }
    >
      <p aria-live="polite">
        {t(`profileSettings.desktopApp.testLaunch.${hasFailed ? 'notOpened' : 'question'}`, { appName })}
      </p>
      {confirmHint && !hasFailed && <p className={styles.hint}>{confirmHint}</p>}
    </Modal>
  )
}
