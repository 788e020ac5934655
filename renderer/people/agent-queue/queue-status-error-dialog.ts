import { isNotFoundError } from '@/core/cache/failures'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { runWhenNoModalIsOpen } from '@/ui/dialog/modal-state'

/**
 * Shows an error after the agent's queue status could not be changed. It waits until no dialog is open, since the
 * user may be busy with another task.
 */
export function showQueueStatusErrorDialog(failure?: unknown): void {
  const message = isNotFoundError(failure)
    ? 'queueToasts.queueUpdateErrorMessage'
    : 'queueToasts.genericUpdateErrorMessage'
  runWhenNoModalIsOpen(() =>
    openConfirmationDialog({
      getTexts: t => ({
        title: t('queueToasts.unableToUpdateStatus'),
        message: t(message),
        confirmText: t('queueToasts.ok'),
      }),
    }),
  )
}
