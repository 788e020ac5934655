/*
 * Reports both outcomes of copying as a `PROCESS_UPDATED` event instead of creating a toast here,
 * so a listener for that event has to be running for the user to see one. The failure message goes
 * only to the console.
 */
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { useCopyToClipboard } from '@/ui/copy/use-copy-to-clipboard'

/** Returns a function that copies a number and shows a toast with the result. */
export function useCopyNumber(): (number: string) => Promise<void> {
  const { copyToClipboard } = useCopyToClipboard({
    onSuccess: () => emitCopyResult(ToastDisposition.Success),
    onFailure: message => {
      console.error(message)
      emitCopyResult(ToastDisposition.Error)
    },
  })
  return copyToClipboard
}

function emitCopyResult(disposition: ToastDisposition): void {
  EmitterService.emit(PROCESS_UPDATED, {
    domain: 'CONTACTS',
    operation: 'contactNumberCopiedToClipboard',
    disposition,
  })
}
