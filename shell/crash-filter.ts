// Failures that are expected and say nothing about the app.
import { isCorruptStagingError } from './updates/staging-errors'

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
