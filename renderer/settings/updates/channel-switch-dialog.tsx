import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { type AppUpdateState, useAppUpdateState } from '@/core/updates/update-state'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import styles from './update-settings.module.css'

interface ChannelSwitchDialogProps {
  open: boolean
  /** Whether the release channel is being switched. The dialog can't be closed until the app restarts or this fails. */
  isSwitching: boolean
  channelName: string
  onConfirm: () => void
  onCancel: () => void
}

export function ReleaseChannelSwitchDialog({
  open,
  isSwitching,
  channelName,
  onConfirm,
  onCancel,
}: ChannelSwitchDialogProps) {
  const { t } = useTranslation()
  return (
    <ConfirmDialog
      open={open}
      isDestructive
      isLoading={isSwitching}
      title={t('updateSettings.channelSwitcher.restartModal.title')}
      message={
        isSwitching
          ? t('updateSettings.channelSwitcher.restartModal.switchingChannel', { channelName })
          : t('updateSettings.channelSwitcher.restartModal.warningMessage')
      }
      confirmLabel={t(
        `updateSettings.channelSwitcher.restartModal.${isSwitching ? 'switching' : 'restartNow'}`,
      )}
      cancelLabel={t('updateSettings.channelSwitcher.restartModal.cancel')}
      onConfirm={onConfirm}
      onClose={onCancel}
    >
      {isSwitching && <SwitchProgress />}
    </ConfirmDialog>
  )
}

function SwitchProgress() {
  const { t } = useTranslation()
  return <p className={styles.progress}>{useAppUpdateState(state => formatProgress(state, t))}</p>
}

function formatProgress({ step, percent, isUpToDate }: AppUpdateState, t: TFunction): string {
  if (isUpToDate) return t('updateSettings.channelSwitcher.restartModal.activatingChannel')
  if (step === 'checking' || step === 'none') {
    return t('updateSettings.channelSwitcher.restartModal.checkingUpdates')
  }
  return t('updateSettings.channelSwitcher.restartModal.downloadingUpdate', {
    progress: Math.round(percent ?? 0),
  })
}
