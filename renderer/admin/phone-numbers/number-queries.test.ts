import { beforeEach, expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import {
  bulkUpdatePhoneNumberStatus,
  paginatedPhoneNumbersQuery,
  textRelayIntegrationsQuery,
} from './number-queries'

const COUNT = 3200
let status = 200
const requests: URLSearchParams[] = []

const get = async (address: string) => {
  const query = new URL(address, 'https://api.vantri.example').searchParams
  requests.push(query)
  if (status !== 200) return { ok: false, status, data: null, problem: 'CLIENT_ERROR' }
  const [offset, limit] = [Number(query.get('offset')), Number(query.get('limit'))]
  const results = Array.from({ length: Math.min(limit, COUNT - offset) }, (_, index) => ({
    id: offset + index,
  }))
  return {
    ok: true,
    status,
    data: { count: COUNT, next: offset + limit < COUNT ? address : null, results },
  }
}
const post = async () => ({
  ok: false,
  status: 400,
  data: { success_count: 0, errors: [{ id: 1, number: '+12135550100' }] },
  problem: 'CLIENT_ERROR',
})
Object.assign(getLegacyApiClient().getHttpTransport(), { get, post })

beforeEach(() => {
  requests.length = 0
  status = 200
  queryClient.clear()
})

it('fetches all 3,200 numbers with three requests, and a page with one', async () => {
  const fetchPage = (limit: number) =>
    paginatedPhoneNumbersQuery(7, {}, { limit, offset: 0 }).queryFn({ signal: new AbortController().signal })
  expect(await fetchPage(10_000)).toMatchObject({ count: COUNT, next: null, results: { length: COUNT } })
  expect(requests.map(query => [query.get('limit'), query.get('offset')])).toEqual([
    ['1500', '0'],
    ['1500', '1500'],
    ['1500', '3000'],
  ])
  expect((await fetchPage(50)).results).toHaveLength(50)
  expect(requests).toHaveLength(4)
})

it('returns an empty list if the user may not read it, but fails during an outage', async () => {
  const fetchIntegrations = () => queryClient.fetchQuery({ ...textRelayIntegrationsQuery(7), retry: false })
  status = 503
  await expect(fetchIntegrations()).rejects.toMatchObject({ status })
  status = 403
  expect(await fetchIntegrations()).toEqual([])
})

it('returns the outcome for each number, even if all of them failed', async () => {
  expect(await bulkUpdatePhoneNumberStatus([1], 2)).toMatchObject({ success_count: 0, errors: { length: 1 } })
})
