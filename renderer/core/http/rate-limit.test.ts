/*
 * Runs the coalescer on a client whose adapter rejects each request with status 429, so nothing
 * goes over the network. Fake timers drive the time window, and `reports` collects what the
 * callback receives, which shows what was reported at once and what was held back.
 */
import { AxiosError } from 'axios'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createHttpClient } from './http-client'
import { installRateLimitCoalescer } from './rate-limit'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function createRateLimitedClient() {
  const client = createHttpClient({ baseURL: 'http://service.test' })
  client.requester.defaults.adapter = async config => {
    const response = { status: 429, statusText: '', data: null, headers: {}, config }
    throw new AxiosError('rejected', AxiosError.ERR_BAD_REQUEST, config, null, response)
  }
  const reports: [string, number][] = []
  const { flush } = installRateLimitCoalescer([client], {
    onRateLimited: ({ url, count }) => {
      reports.push([url, count])
      // Thrown after the entry is recorded, so the tests also show that a failing report neither
      // changes the response nor stops later reports.
      throw new Error('a broken report')
    },
  })
  return { client, reports, flush }
}

it('reports the first rejected request immediately, and the others later, grouped by route', async () => {
  const { client, reports, flush } = createRateLimitedClient()
  for (let call = 0; call < 10; call++) {
    // The ids alternate between 12 and 13 and the pages differ, yet all ten calls share one route:
    // one report at once, nine counted.
    expect(await client.get(`/calls/${12 + (call % 2)}/?page=${call}`)).toMatchObject({ status: 429 })
  }
  expect(reports).toEqual([['/calls/{id}/', 1]])
  await vi.advanceTimersByTimeAsync(300_000)
  expect(reports.splice(0)).toEqual([
    ['/calls/{id}/', 1],
    ['/calls/{id}/', 9],
  ])

  // The window that ended with nine counted calls has opened another, so this call is held until
  // `flush`.
  await client.get('/faxes/')
  expect(reports).toEqual([])
  flush()
  expect(reports.splice(0)).toEqual([['/faxes/', 1]])
  await vi.advanceTimersByTimeAsync(600_000)
  expect(reports).toEqual([])
})

it.each([
  ['/extensions/42/call-queues/agent/', '/extensions/{id}/call-queues/agent/'],
  ['/phones/+15550100199/', '/phones/{id}/'],
  ['/calls/0b5ecf6e-5a0e-4c9a-9f0a-c0ffee000001/', '/calls/{id}/'],
  ['/users/anna%40example.org/', '/users/{id}/'],
  ['/tokens/zyxwvutsrqp1/v2', '/tokens/{id}/v2'],
])('replaces the identifiers in %s', async (url, route) => {
  const { client, reports } = createRateLimitedClient()
  await client.get(url)
  expect(reports).toEqual([[route, 1]])
})
