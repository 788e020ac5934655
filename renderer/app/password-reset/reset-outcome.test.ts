/*
 * Checks the classifiers of both reset services with two tables. The first runs each classifier
 * over the same status codes without a body and compares the resulting words; the second gives the
 * confirm classifiers a status of 400 with different bodies and compares the whole failure.
 */
import { describe, expect, it } from 'vitest'
import type { ApiResponse } from '@/core/http/api-response'
import {
  classifyCsResetConfirm,
  classifyCsResetRequest,
  classifyLegacyResetConfirm,
  classifyLegacyResetRequest,
  classifyPasswordResetValidation,
  type PasswordResetOutcome,
} from './reset-outcome'

type Classify = (response: ApiResponse<unknown>) => PasswordResetOutcome

/** Returns the kind of the outcome, or the reason of a failure. */
const getOutcome = (classify: Classify, status: number, data: unknown = null) => {
  // Only 200 makes a successful response; 0 makes a failed one like the error codes. The
  // classifiers don't read problem.
  const outcome = classify(
    status === 200 ? { ok: true, status, data } : { ok: false, status, data, problem: 'CLIENT_ERROR' },
  )
  return outcome.kind === 'failed' ? outcome.reasonCode : outcome.kind
}

describe('the status codes of each service', () => {
  // The words in each row below follow this order: for the legacy request, 0 gives 'network', 404
  // gives 'requested' and 429 gives 'throttled'.
  const STATUSES = [200, 0, 400, 404, 429, 500, 503]
  it.each<[Classify, string]>([
    [classifyLegacyResetRequest, 'requested network requested requested throttled server_error server_error'],
    [classifyCsResetRequest, 'requested network unknown unknown throttled server_error server_error'],
    [
      classifyPasswordResetValidation,
      'valid network token_invalid unknown unknown server_error server_error',
    ],
    [classifyLegacyResetConfirm, 'completed unknown unknown unknown unknown unknown unknown'],
    [classifyCsResetConfirm, 'completed network unknown unknown throttled server_error server_error'],
  ])('%o', (classify, outcomes) => {
    expect(STATUSES.map(status => getOutcome(classify, status)).join(' ')).toBe(outcomes)
  })
})

it.each<[Classify, unknown, object]>([
  [classifyLegacyResetConfirm, { detail: '', new_password: ['Too short.'] }, { reasonCode: 'token_invalid' }],
  [
    classifyLegacyResetConfirm,
    { new_password: ['Too short.', 'Too common.'] },
    { reasonCode: 'validation', fieldErrors: ['Too short.', 'Too common.'] },
  ],
  [
    classifyLegacyResetConfirm,
    { non_field_errors: ['Not now.', 'Later.'] },
    { reasonCode: 'non_field', generalError: 'Not now. Later.' },
  ],
  [classifyCsResetConfirm, { code: 'invalid_token' }, { reasonCode: 'token_invalid' }],
  [
    classifyCsResetConfirm,
    { code: 'invalid_password', error: 'Too common.' },
    { reasonCode: 'validation', fieldErrors: ['Too common.'] },
  ],
  [classifyCsResetConfirm, { code: 'invalid_password' }, { reasonCode: 'validation', fieldErrors: [] }],
])('%o classifies the error response %o', (classify, data, reason) => {
  // The const assertion keeps ok as the literal false, which the type of a failed response needs.
  const response = { ok: false, status: 400, data, problem: 'CLIENT_ERROR' } as const
  // Fields that a row doesn't list must be absent or undefined: the row with both detail and
  // new_password also proves that a bad link carries no fieldErrors.
  expect(classify(response)).toEqual({ kind: 'failed', status: 400, ...reason })
})
