import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { rebuildDevices } from '../devices/device-changes'

interface RebuildAndRebootPhonesDialogProps {
  pbxId: number
  open: boolean
  onClose: () => void
}

/** Offers to rebuild the configuration of the desk phones and reboot them. Some settings take effect only then. */
export function RebuildAndRebootPhonesDialog({ pbxId, open, onClose }: RebuildAndRebootPhonesDialogProps) {
  const { t } = useTranslation()
  const rebuild = useMutation({
    mutationFn: () => rebuildDevices(pbxId, { reboots: true }),
    onSuccess: () =>
      showSuccessToast({
        message: t('pbxSettings.rebuildAndReboot.toast.successTitle'),
        description: t('pbxSettings.rebuildAndReboot.toast.successDescription'),
      }),
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('pbxSettings.rebuildAndReboot.toast.errorTitle'),
        defaultDescription: t('pbxSettings.rebuildAndReboot.toast.errorDescription'),
      }),
    onSettled: onClose,
  })
  return (
    <ConfirmDialog
      open={open}
      title={t('pbxSettings.rebuildAndReboot.title')}
      message={t('pbxSettings.rebuildAndReboot.description')}
      confirmLabel={t('pbxSettings.rebuildAndReboot.confirm')}
      cancelLabel={t('pbxSettings.rebuildAndReboot.cancel')}
      isLoading={rebuild.isPending}
      onConfirm={() => rebuild.mutate()}
      onClose={onClose}
    />
  )
}
