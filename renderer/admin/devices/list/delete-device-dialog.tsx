import { useMutation } from '@tanstack/react-query'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { showRejectionToast } from '@/core/announcements/rejection-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { isGone } from '@/core/cache/failures'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { useLastShown } from '@/ui/dialog/use-last-shown'
import { deleteDevice } from '../device-changes'

export interface DeviceToDelete {
  id: number
  name: string
  /** Gets the focus after the phone was deleted. */
  neighbour: HTMLElement | undefined
}

interface DeleteDeviceDialogProps {
  pbxId: number
  device: DeviceToDelete | undefined
  onClose: () => void
}

export function DeleteDeviceDialog({ pbxId, device, onClose }: DeleteDeviceDialogProps) {
  const { t } = useTranslation()
  const shown = useLastShown(device)
  const focusTarget = useRef<HTMLElement>(undefined)

  const deletion = useMutation({
    mutationFn: ({ id }: DeviceToDelete) =>
      deleteDevice(pbxId, id).catch(failure => {
        if (!isGone(failure)) throw failure
      }),
    onSuccess: (_answer, { neighbour }) => {
      focusTarget.current = neighbour
      onClose()
      showSuccessToast({ message: t('devices.toast.deviceDeleted') })
    },
    onError: failure =>
      showRejectionToast(failure, {
        title: t('devices.toast.deleteFailed'),
        otherwise: t('devices.toast.deleteFailedDescription'),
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
