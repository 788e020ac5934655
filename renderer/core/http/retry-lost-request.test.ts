/*
 * Checks which requests are sent, and which result the caller gets, when responses or requests are
 * lost. `startService` simulates a service with one office behind the transport, so the request
 * builders run against it as they would against a real one. Each test scripts the outcomes in
 * order, then compares the result with the recorded methods and, for changes, with the stored
 * office.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createRequestBuilders } from '../service/route'
import type { ApiResponse, FailedApiResponse } from './api-response'
import type { ApiTransport } from './transport'

// Only `setTimeout` is replaced, which is what the pauses between attempts wait for.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout'] }))
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const LOST: FailedApiResponse = { ok: false, data: null, status: 0, problem: 'NETWORK_ERROR' }
const NOT_FOUND: FailedApiResponse = { ok: false, data: null, status: 404, problem: 'CLIENT_ERROR' }
const IN_USE: FailedApiResponse = { ok: false, data: null, status: 400, problem: 'CLIENT_ERROR' }

interface Office {
  id: number
  name: string
  phone: { id: number } | null
}

interface OfficeRoutes {
  'GET /offices/{id}/': { response: Office }
  'PATCH /offices/{id}/': { body: { name?: string; phone?: number | null }; response: Office }
  'DELETE /offices/{id}/': unknown
}

/** `done`: the response arrives. */
type Outcome = 'done' | 'response lost' | 'request lost' | FailedApiResponse

/** Mocks a service with one office. Its first requests have the given outcomes, and later ones succeed. */
function startService(...outcomes: Outcome[]) {
  let office: Office | undefined = { id: 1, name: 'Annex', phone: { id: 5 } }
  const requests: string[] = []
  // The order of the checks makes the difference between the outcomes: a lost request returns
  // before `change` runs, whereas a lost response returns after it. The caller gets the same
  // `LOST` for both and can't tell them apart.
  const process = async <Body>(method: string, change: () => void): Promise<ApiResponse<Body>> => {
    requests.push(method)
    const outcome = outcomes.shift() ?? 'done'
    if (typeof outcome === 'object') return outcome
    if (outcome === 'request lost') return LOST
    if (!office) return NOT_FOUND
    change()
    // After a deletion `office` is undefined, which has no JSON form, so null takes its place.
    return outcome === 'done'
      ? { ok: true, status: 200, data: JSON.parse(JSON.stringify(office ?? null)) }
      : LOST
  }
  const transport: ApiTransport = {
    get: () => process('GET', () => {}),
    patch: (_path, body) =>
      process('PATCH', () => {
        // The phone is sent as an id but stored as a record: 5 becomes `{ id: 5 }`. An omitted
        // phone keeps the old one, and null removes it.
        const { phone, ...fields }: { phone?: number | null } = Object(body)
        if (office)
          office = {
            ...office,
            ...fields,
            ...(phone !== undefined && { phone: phone ? { id: phone } : null }),
          }
      }),
    delete: () =>
      process('DELETE', () => {
        office = undefined
      }),
    post: () => process('POST', () => {}),
    put: () => process('PUT', () => {}),
  }
  const { remove, save } = createRequestBuilders<OfficeRoutes>(transport)
  return {
    requests,
    getOffice: () => office,
    update: save('PATCH /offices/{id}/'),
    remove: remove('DELETE /offices/{id}/'),
  }
}

const runTimersAndAwait = async <Result>(result: Promise<Result>) => {
  await vi.runAllTimersAsync()
  return result
}

// In the short outage, the PATCH takes effect but its response is lost, and so is the first GET.
// The second GET finds 'Depot', so no second PATCH follows. In the long outage, one PATCH and
// three reads use up the four lost outcomes.
test.each<[string, Outcome[], string, object]>([
  ['a response', ['done'], 'PATCH', { ok: true }],
  ['a lost response', ['response lost'], 'PATCH GET', { ok: true, data: { name: 'Depot' } }],
  ['a lost request', ['request lost'], 'PATCH GET PATCH', { ok: true, data: { name: 'Depot' } }],
  ['a short outage', ['response lost', 'request lost'], 'PATCH GET GET', { ok: true }],
  ['a rejection', [IN_USE], 'PATCH', IN_USE],
  ['a rejection of the repeated request', ['request lost', 'done', IN_USE], 'PATCH GET PATCH', IN_USE],
  [
    'a long outage',
    Array(4).fill('request lost'),
    'PATCH GET GET GET',
    { ok: false, problem: 'UNCONFIRMED' },
  ],
])('after %s, a change is reported as it ended', async (_name, outcomes, requests, expected) => {
  const service = startService(...outcomes)
  expect(await runTimersAndAwait(service.update(1, { name: 'Depot', phone: 5 }))).toMatchObject(expected)
  expect(service.requests.join(' ')).toBe(requests)
  expect(service.getOffice()?.name).toBe('ok' in expected && expected.ok ? 'Depot' : 'Annex')
})

// After a lost response, the second DELETE gets a 404, which counts as success. A 404 for the
// first DELETE is passed on unchanged, since no response was lost.
test.each<[string, Outcome[], string, object]>([
  ['a lost response', ['response lost'], 'DELETE DELETE', { ok: true }],
  ['a lost request', ['request lost'], 'DELETE DELETE', { ok: true }],
  ['the deletion by a colleague', [NOT_FOUND], 'DELETE', NOT_FOUND],
  ['a lost rejection', ['request lost', IN_USE], 'DELETE DELETE', IN_USE],
  ['a long outage', Array(4).fill('request lost'), 'DELETE DELETE DELETE DELETE', { problem: 'UNCONFIRMED' }],
])('after %s, a deletion is reported as it ended', async (_name, outcomes, requests, expected) => {
  const service = startService(...outcomes)
  expect(await runTimersAndAwait(service.remove(1))).toMatchObject(expected)
  expect(service.requests.join(' ')).toBe(requests)
})

test('without a network, a change fails at once, because it can’t have been sent', async () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const service = startService('request lost')
  // `toBe` requires the very same object, not a copy marked `UNCONFIRMED`. No timers are run here,
  // so a pause before the result would leave the test hanging.
  expect(await service.update(1, { name: 'Depot' })).toBe(LOST)
  expect(service.requests).toEqual(['PATCH'])
})
