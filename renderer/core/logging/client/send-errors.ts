// What the log service's refusals mean for the lines that were sent.

interface SendError {
  name?: unknown
  /** The error's code; it wins over the name. */
  __type?: unknown
  message?: unknown
  /** Present once the service has answered. */
  $metadata?: unknown
  /** Present when it is worth another try. */
  $retryable?: { throttling?: boolean } | undefined
}

/** These lines will never be taken. */
export function isRejectedBatchError(error: unknown): boolean {
  const { $metadata, $retryable } = readError(error)
  return Boolean($metadata) && !$retryable && hasCode(error, /InvalidParameter|Validation|MalformedQuery/)
}

export function isAlreadyAcceptedError(error: unknown): boolean {
  return hasCode(error, /DataAlreadyAccepted/)
}

/** New credentials mend it. */
export function isExpiredCredentialsError(error: unknown): boolean {
  if (isSignatureTimeError(error)) return false
  return (
    hasCode(error, /ExpiredToken|InvalidSignature/) || /expired|ExpiredTokenException/.test(textOf(error))
  )
}

/** It passes by itself. */
export function isTransientSendError(error: unknown): boolean {
  if (!navigator.onLine) return true
  if (typeof error !== 'object' || error === null) return false
  const { $metadata, $retryable } = readError(error)
  return (
    $retryable?.throttling === true ||
    hasCode(error, /Throttling|TooManyRequests|RequestLimitExceeded/) ||
    isSignatureTimeError(error) ||
    !$metadata
  )
}

/** This machine's clock is off. */
function isSignatureTimeError(error: unknown): boolean {
  return /Signature expired|Signature not yet current/.test(textOf(error))
}

function hasCode(error: unknown, pattern: RegExp): boolean {
  const { name, __type } = readError(error)
  return pattern.test(String(__type ?? name ?? ''))
}

function textOf(error: unknown): string {
  return String(readError(error).message ?? '')
}

function readError(error: unknown): SendError {
  return typeof error === 'object' && error !== null ? error : {}
}
