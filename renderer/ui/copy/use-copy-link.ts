import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { useCopyToClipboard } from './use-copy-to-clipboard'

/** Returns a function that copies a URL and shows a toast with the result. */
export function useCopyLink(): (address: string, onCopied?: () => void) => Promise<void> {
  const { copyToClipboard } = useCopyToClipboard()
  return (address, onCopied) =>
    copyToClipboard(
      address,
      () => {
        tell(ToastDisposition.Success)
        onCopied?.()
      },
      message => {
        console.error(message)
        tell(ToastDisposition.Error)
      },
    )
}

function tell(disposition: ToastDisposition): void {
  EmitterService.emit(PROCESS_UPDATED, { domain: 'GENERAL', operation: 'copyLinkToClipboard', disposition })
}
