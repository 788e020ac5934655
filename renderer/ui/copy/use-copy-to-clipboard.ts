/*
 * Writes text to the clipboard and keeps the outcome as state for the component: `error` after a
 * failure, or `hasCopied` until a timer ends it. The handlers run after the state was set, and by
 * default they emit an event for a toast.
 */
import { useEffect, useRef, useState } from 'react'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { copyToClipboard as writeToClipboard } from './copy-to-clipboard'

interface CopyOptions {
  /** How long `hasCopied` stays true, in milliseconds. */
  timeout?: number
  /** By default, `onSuccess` and `onFailure` show a toast. */
  onSuccess?: () => void
  onFailure?: (message: string) => void
}

/** Copies texts and reports the result. Handlers passed to `copyToClipboard` replace those of the options. */
export function useCopyToClipboard({
  timeout = 2_000,
  onSuccess = () => showResultToast(ToastDisposition.Success),
  onFailure = message => {
    console.error(message)
    showResultToast(ToastDisposition.Error)
  },
}: CopyOptions = {}) {
  const [hasCopied, setHasCopied] = useState(false)
  const [error, setError] = useState<Error>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Stops the pending timer when the component unmounts.
  useEffect(() => () => clearTimeout(timer.current), [])

  const doReset = () => {
    clearTimeout(timer.current)
    setHasCopied(false)
    setError(undefined)
  }
  const copyToClipboard = async (
    text: string | null | undefined,
    handleSuccess = onSuccess,
    handleFailure = onFailure,
  ) => {
    try {
      await writeToClipboard(text ?? '')
    } catch (cause) {
      // A rejection can have any value as its cause: the string 'no shell' becomes an `Error` with
      // that message.
      const failure = cause instanceof Error ? cause : new Error(String(cause))
      setError(failure)
      handleFailure(failure.message || 'Failed to copy to clipboard')
      return
    }
    // Without this, the timer of an earlier copy would end the new confirmation too soon, and an
    // old error would remain.
    doReset()
    setHasCopied(true)
    timer.current = setTimeout(() => setHasCopied(false), timeout)
    // Called outside of the `try`, so that an exception in the handler isn't reported as a failed
    // copy.
    handleSuccess()
  }
  return { copyToClipboard, doReset, error, hasCopied }
}

function showResultToast(disposition: ToastDisposition) {
  EmitterService.emit(PROCESS_UPDATED, { disposition, domain: 'GENERAL', operation: 'copyToClipboard' })
}
