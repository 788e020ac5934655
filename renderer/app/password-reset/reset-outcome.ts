// Classifies the responses of the two password reset services, which report the same outcomes differently.
import type { ApiResponse, FailedApiResponse } from '@/core/http/api-response'

/**
 * A failure of any step, in one form for both services. The reasonCode tells which details to
 * expect: fieldErrors come with 'validation' and generalError with 'non_field'.
 */
export interface FailedPasswordResetOutcome {
  kind: 'failed'
  reasonCode:
    | 'network'
    | 'throttled'
    | 'server_error'
    | 'token_invalid'
    | 'validation'
    | 'non_field'
    | 'unknown'
  /** Undefined if there was no response. */
  status?: number | undefined
  /** Problems with the new password. */
  fieldErrors?: string[]
  /**
   * Several messages of the legacy service, joined with spaces into one text.
   */
  generalError?: string
}

export type PasswordResetOutcome = { kind: 'requested' | 'valid' | 'completed' } | FailedPasswordResetOutcome

type ServiceResponse = ApiResponse<unknown>

const BAD_REQUEST = 400
const TOO_MANY_REQUESTS = 429
const SERVER_ERROR = 500

export function classifyLegacyResetRequest(response: ServiceResponse): PasswordResetOutcome {
  if (response.ok) return { kind: 'requested' }
  const { status } = response
  // Catches 0 as well as a missing status, so the comparisons below work on a real status code.
  if (!status) return createFailure('network', response)
  if (status >= SERVER_ERROR) return createFailure('server_error', response)
  if (status === TOO_MANY_REQUESTS) return createFailure('throttled', response)
  // Other errors must not reveal whether an account exists for the email address.
  return { kind: 'requested' }
}

export function classifyCsResetRequest(response: ServiceResponse): PasswordResetOutcome {
  // Client errors other than 429 become 'unknown' here, whereas the legacy request reports them as
  // 'requested'.
  return response.ok ? { kind: 'requested' } : createFailureByStatus(response)
}

export function classifyPasswordResetValidation(response: ServiceResponse): PasswordResetOutcome {
  if (response.ok) return { kind: 'valid' }
  // Only this status says that the link itself was refused; the failures below leave open whether
  // it is valid.
  if (response.status === BAD_REQUEST) return createFailure('token_invalid', response)
  // Needed because createFailureByStatus would return 'throttled' for this status.
  return response.status === TOO_MANY_REQUESTS
    ? createFailure('unknown', response)
    : createFailureByStatus(response)
}

export function classifyLegacyResetConfirm(response: ServiceResponse): PasswordResetOutcome {
  if (response.ok) return { kind: 'completed' }
  // The body is read only for a 400. Other failures, even 500 or no response, get an empty object
  // and end as 'unknown'.
  const body = response.status === BAD_REQUEST ? toObjectOrEmpty(response.data) : {}
  // Tests for the key and not its value, so an empty detail counts too. It comes first: a body
  // with both detail and new_password means a bad link.
  if ('detail' in body) return createFailure('token_invalid', response)
  if (Array.isArray(body.new_password)) {
    return { ...createFailure('validation', response), fieldErrors: body.new_password.map(String) }
  }
  if (Array.isArray(body.non_field_errors)) {
    return { ...createFailure('non_field', response), generalError: body.non_field_errors.join(' ') }
  }
  return createFailure('unknown', response)
}

export function classifyCsResetConfirm(response: ServiceResponse): PasswordResetOutcome {
  if (response.ok) return { kind: 'completed' }
  // For other statuses code and error are undefined, so the status alone decides at the end.
  const { code, error } = response.status === BAD_REQUEST ? toObjectOrEmpty(response.data) : {}
  if (code === 'invalid_token') return createFailure('token_invalid', response)
  if (code === 'invalid_password') {
    // A missing, empty or non-string error gives an empty list, but the failure remains a
    // 'validation' one.
    const fieldErrors = typeof error === 'string' && error ? [error] : []
    return { ...createFailure('validation', response), fieldErrors }
  }
  return createFailureByStatus(response)
}

function createFailureByStatus(response: FailedApiResponse): FailedPasswordResetOutcome {
  if (!response.status) return createFailure('network', response)
  if (response.status === TOO_MANY_REQUESTS) return createFailure('throttled', response)
  // 500 and 503 give 'server_error', while 400 and 404 give 'unknown'.
  return createFailure(response.status >= SERVER_ERROR ? 'server_error' : 'unknown', response)
}

function createFailure(
  reasonCode: FailedPasswordResetOutcome['reasonCode'],
  { status }: FailedApiResponse,
): FailedPasswordResetOutcome {
  // Turns 0 into undefined, so a status is present only if there was a response.
  return { kind: 'failed', reasonCode, status: status || undefined }
}

function toObjectOrEmpty(value: unknown): Record<string, unknown> {
  // Arrays pass as well, with their indexes as keys, so a lookup of a named field finds nothing in
  // them.
  return typeof value === 'object' && value !== null ? { ...value } : {}
}
