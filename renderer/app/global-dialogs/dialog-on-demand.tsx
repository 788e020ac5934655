import { type ComponentType, useEffect, useEffectEvent, useState } from 'react'
import { showErrorToast } from '@/core/announcements/toasts'
import { captureException } from '@/core/logging/crash-reports'
import { isMissingScriptError, reloadPageIfOnline } from '@/core/page/missing-script'
import { appI18n } from '@/core/texts/app-i18n'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { type ModalKey, setModalState, useModalState } from '@/ui/dialog/modal-state'
import { hasNewWebAppVersion } from '../updates/web-app-version'
import { bufferTypedText } from './typed-ahead'

interface DialogOnDemandProps {
  modalKey: ModalKey
  load: () => Promise<ComponentType>
}

/** Renders a dialog whose script is loaded when it first opens. */
export function DialogOnDemand({ modalKey, load }: DialogOnDemandProps) {
  const { open } = useModalState(modalKey)
  const [Dialog, setDialog] = useState<ComponentType>()
  const mustLoad = open && !Dialog
  const fetchDialog = useEffectEvent(async () => {
    try {
      const component = await load()
      setDialog(() => component)
    } catch (error) {
      captureException(error)
      setModalState(modalKey, { open: false })
      if (!isMissingScriptError(error)) return showErrorToast({ message: appI18n.t('common.genericError') })
      // Reloading the page would close everything else that is open, so the user decides.
      const hasNewVersion = await hasNewWebAppVersion()
      openConfirmationDialog({
        getTexts: t => ({
          title: t('resourceErrorBoundary.defaultMessage'),
          message: t(hasNewVersion ? 'appVersionBanner.webUpdateAvailable' : 'common.genericError'),
          confirmText: t(hasNewVersion ? 'appVersionBanner.updateNow' : 'openedInDesktop.tryAgain'),
          cancelText: t('unsavedChangesDialog.stay'),
        }),
        onConfirm: () => void reloadPageIfOnline(),
      })
    }
  })
  useEffect(() => {
    if (mustLoad) void fetchDialog()
  }, [mustLoad])
  useEffect(() => (open ? bufferTypedText() : undefined), [open])
  return Dialog ? <Dialog /> : null
}
