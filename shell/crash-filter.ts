// Failures that are expected and say nothing about the app.

interface CrashEvent {
  tags?: Record<string, unknown>
  exception?: { values?: { value?: string; mechanism?: { type?: string } }[] }
}

export function isWorthReporting({ tags, exception }: CrashEvent): boolean {
  const failures = exception?.values ?? []
  const isStagingFault = failures.some(
    ({ value = '', mechanism }) =>
      mechanism?.type?.endsWith('onunhandledrejection') && isCorruptStagingError(value),
  )
  // Updates tag what they report, and want to hear of the network too.
  const isNetworkFault =
    tags?.source !== 'autoupdate' && failures.some(({ value = '' }) => isNetworkErrorText(value))
  return !isStagingFault && !isNetworkFault
}

function isNetworkErrorText(text: string): boolean {
  return /net::ERR_|ENOTFOUND|EAI_AGAIN|ECONNRESET|ETIMEDOUT|ERR_ABORTED/i.test(text)
}

/** A downloaded update that was damaged or taken away before its install: the next check fetches it anew. */
function isCorruptStagingError(text: string): boolean {
  return (
    /is not signed at all|invalid resource directory|ditto:/i.test(text) ||
    (/\.shipit|\\pending\\/i.test(text) && /no such file|enoent|ebusy|unknown:/i.test(text))
  )
}
