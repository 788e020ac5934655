/*
 * Copies links through the clipboard hook, with handlers of its own for each call, so that the
 * toast events name the operation `copyLinkToClipboard` rather than the hook's `copyToClipboard`.
 */
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { useCopyToClipboard } from './use-copy-to-clipboard'

/** Returns a function that copies a URL and shows a toast with the result. */
export function useCopyLink(): (url: string, onCopied?: () => void) => Promise<void> {
  const { copyToClipboard } = useCopyToClipboard()
  // A failed write doesn't reject the promise, as the hook catches the error. Callers learn of
  // success through `onCopied`.
  return (url, onCopied) =>
    copyToClipboard(
      url,
      () => {
        showResultToast(ToastDisposition.Success)
        onCopied?.()
      },
      message => {
        console.error(message)
        showResultToast(ToastDisposition.Error)
      },
    )
}

function showResultToast(disposition: ToastDisposition): void {
  EmitterService.emit(PROCESS_UPDATED, { domain: 'GENERAL', operation: 'copyLinkToClipboard', disposition })
}
