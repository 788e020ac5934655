import { isGone } from '@/core/cache/failures'
import { askToConfirm } from '@/ui/dialog/confirmation'
import { whenNoModalIsOpen } from '@/ui/dialog/modal-state'

/**
 * The agent still stands in the queues as before, whatever the screen says. It may come when the user is busy
 * elsewhere.
 */
export function tellFailedQueueChange(failure?: unknown): void {
  const message = isGone(failure)
    ? 'queueToasts.queueUpdateErrorMessage'
    : 'queueToasts.genericUpdateErrorMessage'
  whenNoModalIsOpen(() =>
    askToConfirm({
      getTexts: t => ({
        title: t('queueToasts.unableToUpdateStatus'),
        message: t(message),
        confirmText: t('queueToasts.ok'),
      }),
    }),
  )
}
