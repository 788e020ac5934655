// Filters out errors that don't point to a fault of the app.
import { isCorruptStagingError } from './updates/staging-errors'

interface CrashEvent {
  tags?: Record<string, unknown>
  exception?: { values?: { value?: string; mechanism?: { type?: string } }[] }
}

export function isWorthReporting({ tags, exception }: CrashEvent): boolean {
  const exceptions = exception?.values ?? []
  const isStagingError = exceptions.some(
    ({ value = '', mechanism }) =>
      mechanism?.type?.endsWith('onunhandledrejection') && isCorruptStagingError(value),
  )
  // Network errors are filtered out, except in the reports of the updater, which have this tag.
  const isNetworkError =
    tags?.source !== 'autoupdate' && exceptions.some(({ value = '' }) => isNetworkErrorText(value))
  return !isStagingError && !isNetworkError
}

function isNetworkErrorText(text: string): boolean {
  return /net::ERR_|ENOTFOUND|EAI_AGAIN|ECONNRESET|ETIMEDOUT|ERR_ABORTED/i.test(text)
}
