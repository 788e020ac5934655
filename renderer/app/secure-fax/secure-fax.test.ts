/*
 * Runs the requests of the fax page against a stubbed service, and checks the page state that each
 * response leads to. Tests hand prepared responses to `createApi`, whose two mocks return them and
 * record their calls. A response that a test leaves out becomes an error. The file itself comes
 * through the global `fetch`, which is replaced in the last test and restored after each one.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { ApiResponse } from '@/core/http/api-response'
import type { SecureFaxResponse } from '@/core/service/auth'
import { fetchInitialSecureFaxState, submitSecureFaxPassword } from './secure-fax'

/**
 * `fields` end up in the body next to the code, where the service puts the remaining attempts and
 * its messages.
 */
const createErrorResponse = (code: string, fields = {}): ApiResponse<never> => ({
  ok: false,
  status: 403,
  data: { code, ...fields },
  problem: 'CLIENT_ERROR',
})
const createResponse = <Body>(data: Body): ApiResponse<Body> => ({ ok: true, status: 200, data })

function createApi(responses: {
  status?: ApiResponse<{ status: string }>
  download?: ApiResponse<SecureFaxResponse>
}) {
  return {
    getSecureFaxStatus: vi.fn(async () => responses.status ?? createErrorResponse('')),
    downloadSecureFax: vi.fn(async () => responses.download ?? createErrorResponse('')),
  }
}

afterEach(() => vi.unstubAllGlobals())

// A successful response is judged by its `status`, a failed one by its `code`. So "throttled" is
// recognized as an error code, but becomes "unknown" as the status of a successful response.
// "password_required" is a known code too, but says nothing about the link, so it also becomes
// "unknown".
it.each([
  ['valid', createResponse({ status: 'valid' })],
  ['expired', createResponse({ status: 'expired' })],
  ['unknown', createResponse({ status: 'throttled' })],
  ['throttled', createErrorResponse('throttled')],
  ['disabled', createErrorResponse('disabled')],
  ['unknown', createErrorResponse('password_required')],
  ['unknown', createErrorResponse('gone_fishing')],
])('classifies a link as %s', async (status, response) => {
  const expected = status === 'valid' ? { phase: 'awaiting_password' } : { phase: 'status_invalid', status }
  expect(await fetchInitialSecureFaxState(createApi({ status: response }), 'token')).toEqual(expected)
})

it('sends no request without a token or a password', async () => {
  const api = createApi({})
  expect(await fetchInitialSecureFaxState(api, undefined)).toEqual({
    phase: 'status_invalid',
    status: 'not_found',
  })
  expect(await submitSecureFaxPassword(api, 'token', '')).toMatchObject({
    passwordError: { code: 'password_required' },
  })
  // Both functions must return before they reach the service, so neither mock may have recorded a
  // call.
  expect([api.getSecureFaxStatus.mock.calls, api.downloadSecureFax.mock.calls]).toEqual([[], []])
})

// Remaining attempts are kept only for a wrong password: "s3_error" also sends 2, but the result
// has none. The message is `detail` or else `message`, and a code that isn't in the list becomes
// "unknown".
it.each([
  [
    createErrorResponse('invalid_password', { attempts_remaining: 2, detail: 'Ask' }),
    ['invalid_password', 2, 'Ask'],
  ],
  [
    createErrorResponse('s3_error', { attempts_remaining: 2, message: 'Later' }),
    ['s3_error', undefined, 'Later'],
  ],
  [createErrorResponse('new_code'), ['unknown', undefined, '']],
])('returns why a password was rejected: %o', async (response, [code, attemptsRemaining, message]) => {
  expect(await submitSecureFaxPassword(createApi({ download: response }), 'token', 'x')).toEqual({
    phase: 'awaiting_password',
    passwordError: { code, attemptsRemaining, message },
  })
})

it('treats any file from the storage as a PDF, but not an error response', async () => {
  const body = { download_url: 'https://files.example/1', downloads_remaining: 4 }
  const api = createApi({ download: createResponse({ ...body } as SecureFaxResponse) })
  // The type of this response is deliberately not that of a PDF, because the preview must get its
  // type regardless. Its body "%PDF" has four bytes, hence the size of 4 below.
  const fetch = vi.fn(
    async () => new Response('%PDF', { headers: { 'Content-Type': 'application/octet-stream' } }),
  )
  vi.stubGlobal('fetch', fetch)
  expect(await submitSecureFaxPassword(api, 'token', 'x')).toMatchObject({
    phase: 'download_ready',
    fax: { downloadsRemaining: 4 },
    preview: { type: 'application/pdf', size: 4 },
  })
  // The service still unlocks the fax here, and only the storage fails. Its error body must not
  // end up in a preview.
  fetch.mockResolvedValue(new Response('<Error/>', { status: 403 }))
  expect(await submitSecureFaxPassword(api, 'token', 'x')).toMatchObject({
    phase: 'download_fetch_error',
    message: 'Failed to fetch preview (403)',
  })
})
