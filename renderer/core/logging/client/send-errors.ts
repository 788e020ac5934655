// Classifies errors of the cloud log service.

interface SendError {
  name?: unknown
  /** The error code, which takes precedence over the name. */
  __type?: unknown
  message?: unknown
  /** Present if the service has responded. */
  $metadata?: unknown
  /** Present if a retry can help. */
  $retryable?: { throttling?: boolean } | undefined
}

/** Returns whether the service would reject the same lines again. */
export function isRejectedBatchError(error: unknown): boolean {
  const { $metadata, $retryable } = readError(error)
  return Boolean($metadata) && !$retryable && hasCode(error, /InvalidParameter|Validation|MalformedQuery/)
}

export function isDuplicateBatchError(error: unknown): boolean {
  return hasCode(error, /DataAlreadyAccepted/)
}

/** Returns whether new credentials would solve the problem. */
export function isExpiredCredentialsError(error: unknown): boolean {
  if (isSignatureTimeError(error)) return false
  return (
    hasCode(error, /ExpiredToken|InvalidSignature/) || /expired|ExpiredTokenException/.test(getMessage(error))
  )
}

/** Returns whether the cause is temporary. */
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

/** Returns whether the clock of this computer is wrong. */
function isSignatureTimeError(error: unknown): boolean {
  return /Signature expired|Signature not yet current/.test(getMessage(error))
}

function hasCode(error: unknown, pattern: RegExp): boolean {
  const { name, __type } = readError(error)
  return pattern.test(String(__type ?? name ?? ''))
}

function getMessage(error: unknown): string {
  return String(readError(error).message ?? '')
}

function readError(error: unknown): SendError {
  return typeof error === 'object' && error !== null ? error : {}
}
