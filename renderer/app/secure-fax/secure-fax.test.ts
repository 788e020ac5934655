import { afterEach, expect, it, vi } from 'vitest'
import type { ApiResponse } from '@/core/http/api-response'
import type { SecureFaxResponse } from '@/core/service/auth'
import { checkSecureFaxLink, openSecureFax } from './secure-fax'

const refuse = (code: string, fields = {}): ApiResponse<never> => ({
  ok: false,
  status: 403,
  data: { code, ...fields },
  problem: 'CLIENT_ERROR',
})
const accept = <Body>(data: Body): ApiResponse<Body> => ({ ok: true, status: 200, data })

function createApi(answers: {
  status?: ApiResponse<{ status: string }>
  download?: ApiResponse<SecureFaxResponse>
}) {
  return {
    getSecureFaxStatus: vi.fn(async () => answers.status ?? refuse('')),
    downloadSecureFax: vi.fn(async () => answers.download ?? refuse('')),
  }
}

afterEach(() => vi.unstubAllGlobals())

it.each([
  ['valid', accept({ status: 'valid' })],
  ['expired', accept({ status: 'expired' })],
  ['unknown', accept({ status: 'throttled' })],
  ['throttled', refuse('throttled')],
  ['disabled', refuse('disabled')],
  ['unknown', refuse('password_required')],
  ['unknown', refuse('gone_fishing')],
])('classifies a link as %s', async (status, answer) => {
  const expected = status === 'valid' ? { phase: 'awaiting_password' } : { phase: 'status_invalid', status }
  expect(await checkSecureFaxLink(createApi({ status: answer }), 'token')).toEqual(expected)
})

it('sends no request without a token or a password', async () => {
  const api = createApi({})
  expect(await checkSecureFaxLink(api, undefined)).toEqual({ phase: 'status_invalid', status: 'not_found' })
  expect(await openSecureFax(api, 'token', '')).toMatchObject({ refusal: { code: 'password_required' } })
  expect([api.getSecureFaxStatus.mock.calls, api.downloadSecureFax.mock.calls]).toEqual([[], []])
})

it.each([
  [refuse('invalid_password', { attempts_remaining: 2, detail: 'Ask' }), ['invalid_password', 2, 'Ask']],
  [refuse('s3_error', { attempts_remaining: 2, message: 'Later' }), ['s3_error', undefined, 'Later']],
  [refuse('new_code'), ['unknown', undefined, '']],
])('returns why a password was rejected: %o', async (answer, [code, attemptsRemaining, message]) => {
  expect(await openSecureFax(createApi({ download: answer }), 'token', 'x')).toEqual({
    phase: 'awaiting_password',
    refusal: { code, attemptsRemaining, message },
  })
})

it('treats any file from the storage as a PDF, but not an error response', async () => {
  const body = { download_url: 'https://files.example/1', downloads_remaining: 4 }
  const api = createApi({ download: accept({ ...body } as SecureFaxResponse) })
  const fetch = vi.fn(
    async () => new Response('%PDF', { headers: { 'Content-Type': 'application/octet-stream' } }),
  )
  vi.stubGlobal('fetch', fetch)
  expect(await openSecureFax(api, 'token', 'x')).toMatchObject({
    phase: 'download_ready',
    fax: { downloadsRemaining: 4 },
    preview: { type: 'application/pdf', size: 4 },
  })
  fetch.mockResolvedValue(new Response('<Error/>', { status: 403 }))
  expect(await openSecureFax(api, 'token', 'x')).toMatchObject({
    phase: 'download_fetch_error',
    message: 'Failed to fetch preview (403)',
  })
})
