// Classifies the responses of the two password reset services, which report the same outcomes differently.
import type { ApiFailure, ApiResponse } from '@/core/http/api-response'

export interface PasswordResetFailure {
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
  generalError?: string
}

export type PasswordResetOutcome = { kind: 'requested' | 'valid' | 'completed' } | PasswordResetFailure

type Answer = ApiResponse<unknown>

const BAD_REQUEST = 400
const TOO_MANY_REQUESTS = 429
const SERVER_ERROR = 500

export function classifyLegacyResetRequest(answer: Answer): PasswordResetOutcome {
  if (answer.ok) return { kind: 'requested' }
  const { status } = answer
  if (!status) return fail('network', answer)
  if (status >= SERVER_ERROR) return fail('server_error', answer)
  if (status === TOO_MANY_REQUESTS) return fail('throttled', answer)
  // Other errors must not reveal whether an account exists for the email address.
  return { kind: 'requested' }
}

export function classifyCsResetRequest(answer: Answer): PasswordResetOutcome {
  return answer.ok ? { kind: 'requested' } : failByStatus(answer)
}

export function classifyPasswordResetValidation(answer: Answer): PasswordResetOutcome {
  if (answer.ok) return { kind: 'valid' }
  if (answer.status === BAD_REQUEST) return fail('token_invalid', answer)
  return answer.status === TOO_MANY_REQUESTS ? fail('unknown', answer) : failByStatus(answer)
}

export function classifyLegacyResetConfirm(answer: Answer): PasswordResetOutcome {
  if (answer.ok) return { kind: 'completed' }
  const body = answer.status === BAD_REQUEST ? toObjectOrEmpty(answer.data) : {}
  if ('detail' in body) return fail('token_invalid', answer)
  if (Array.isArray(body.new_password)) {
    return { ...fail('validation', answer), fieldErrors: body.new_password.map(String) }
  }
  if (Array.isArray(body.non_field_errors)) {
    return { ...fail('non_field', answer), generalError: body.non_field_errors.join(' ') }
  }
  return fail('unknown', answer)
}

export function classifyCsResetConfirm(answer: Answer): PasswordResetOutcome {
  if (answer.ok) return { kind: 'completed' }
  const { code, error } = answer.status === BAD_REQUEST ? toObjectOrEmpty(answer.data) : {}
  if (code === 'invalid_token') return fail('token_invalid', answer)
  if (code === 'invalid_password') {
    const fieldErrors = typeof error === 'string' && error ? [error] : []
    return { ...fail('validation', answer), fieldErrors }
  }
  return failByStatus(answer)
}

function failByStatus(answer: ApiFailure): PasswordResetFailure {
  if (!answer.status) return fail('network', answer)
  if (answer.status === TOO_MANY_REQUESTS) return fail('throttled', answer)
  return fail(answer.status >= SERVER_ERROR ? 'server_error' : 'unknown', answer)
}

function fail(reasonCode: PasswordResetFailure['reasonCode'], { status }: ApiFailure): PasswordResetFailure {
  return { kind: 'failed', reasonCode, status: status || undefined }
}

function toObjectOrEmpty(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null ? { ...value } : {}
}
