import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { isNotFoundError } from '@/core/cache/failures'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ScheduleRecord } from '@/core/service/schedules'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { toLocalizedScheduleFailure } from './localize-schedule-error'
import { removeCachedSchedule, schedulesAssetApi } from './schedules-queries'

interface DeleteScheduleDialogProps {
  pbxId: number
  schedule: ScheduleRecord | undefined
  /** Shown for a failure without a reason from the service. */
  fallback: string
  finalFocusEl?: () => HTMLElement | null
  onClose: () => void
  onDeleted: () => void
}

export function DeleteScheduleDialog({
  pbxId,
  schedule,
  fallback,
  finalFocusEl,
  onClose,
  onDeleted,
}: DeleteScheduleDialogProps) {
  const { t } = useTranslation()
  const shownSchedule = useLastNonEmpty(schedule)
  const handleDeleted = (deleted: ScheduleRecord) => {
    onClose()
    onDeleted()
    removeCachedSchedule(pbxId, deleted)
  }
  const deletion = useMutation({
    mutationFn: async ({ id }: ScheduleRecord) =>
      unwrapResponse(await schedulesAssetApi().deleteSchedule(id)),
    onSuccess: (_response, deleted) => {
      handleDeleted(deleted)
      showSuccessToast({ message: t('schedule.detail.toast.scheduleDeleted') })
    },
    onError: (failure, deleted) => {
      if (isNotFoundError(failure)) return handleDeleted(deleted)
      onClose()
      showApiErrorToast(toLocalizedScheduleFailure(failure), {
        title: t('schedule.detail.toast.deleteScheduleFailedTitle'),
        defaultDescription: fallback,
      })
    },
  })
  return (
    <ConfirmDialog
      open={schedule !== undefined}
      isDestructive
      title={t('schedule.detail.actions.deleteScheduleModalTitle')}
      message={
        <>
          {t('schedule.modal.deleteConfirmation.defaultBodyWithItemPrefix')}
          <strong>{shownSchedule?.name}</strong>
          {t('schedule.modal.deleteConfirmation.defaultBodyWithItemSuffix')}
        </>
      }
      confirmLabel={t('schedule.modal.deleteConfirmation.confirm')}
      cancelLabel={t('schedule.modal.deleteConfirmation.cancel')}
      isLoading={deletion.isPending}
      {...(finalFocusEl && { finalFocusEl })}
      onClose={onClose}
      onConfirm={() => schedule && deletion.mutate(schedule)}
    />
  )
}
