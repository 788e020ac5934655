import { useMutation } from '@tanstack/react-query'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { isNotFoundError } from '@/core/cache/failures'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { deleteDevice } from '../device-changes'

export interface DeviceToDelete {
  id: number
  name: string
  /** Gets the focus after the phone was deleted. */
  nextFocusTarget: HTMLElement | undefined
}

interface DeleteDeviceDialogProps {
  pbxId: number
  device: DeviceToDelete | undefined
  onClose: () => void
}

export function DeleteDeviceDialog({ pbxId, device, onClose }: DeleteDeviceDialogProps) {
  const { t } = useTranslation()
  const shown = useLastNonEmpty(device)
  const focusTarget = useRef<HTMLElement>(undefined)

  const deletion = useMutation({
    mutationFn: ({ id }: DeviceToDelete) =>
      deleteDevice(pbxId, id).catch(failure => {
        if (!isNotFoundError(failure)) throw failure
      }),
    onSuccess: (_result, { nextFocusTarget }) => {
      focusTarget.current = nextFocusTarget
      onClose()
      showSuccessToast({ message: t('devices.toast.deviceDeleted') })
    },
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('devices.toast.deleteFailed'),
        defaultDescription: t('devices.toast.deleteFailedDescription'),
      }),
  })
  return (
    <ConfirmDialog
      open={device !== undefined}
      isDestructive
      title={t('devices.deleteDialog.title')}
      message={t('devices.deleteDialog.confirmation', {
        name: shown?.name || t('devices.deleteDialog.unnamedDevice'),
      })}
      confirmLabel={t('devices.common.delete')}
      cancelLabel={t('devices.common.cancel')}
      isLoading={deletion.isPending}
      finalFocusEl={() => focusTarget.current ?? null}
      onConfirm={() => device && deletion.mutate(device)}
      onClose={onClose}
    />
  )
}
