/*
 * Tests the phone number hooks against a fake transport that serves pages of a list with `count`
 * entries. Each request's query parameters go into `requests`, from which the tests read how many
 * pages were fetched and from which offsets. Both variables are shared: a test sets `count` before
 * it renders, and `requests` is emptied before each test.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import type { ReactNode } from 'react'
import { beforeEach, expect, it, vi } from 'vitest'
import { captureException } from '@/core/logging/crash-reports'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useAllPhoneNumbersSingle, useGetAllPhoneNumbers, usePhoneNumbersSearch } from './phone-numbers'

vi.mock(import('@/core/logging/crash-reports'), async load => ({
  ...(await load()),
  captureException: vi.fn(),
}))

/** The number of phone numbers on the PBX. */
let count = 0
const requests: URLSearchParams[] = []

const get = async (address: string) => {
  const query = new URL(address, 'https://api.vantri.example').searchParams
  requests.push(query)
  const [offset, limit] = [Number(query.get('offset')), Number(query.get('limit'))]
  const ids = Array.from({ length: Math.min(limit, count - offset) }, (_, index) => ({
    id: offset + index,
    number: '+15550100199',
  }))
  const next = offset + limit < count ? `https://api.vantri.example/?offset=${offset + limit}` : null
  return { ok: true, status: 200, data: { count, next, previous: null, results: ids } }
}
Object.assign(getLegacyApiClient().getHttpTransport(), { get })

beforeEach(() => {
  requests.length = 0
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
})

function renderQuery<Result>(hook: (search: string) => Result) {
  // A new client for each render keeps results cached under the same key by an earlier test from
  // hiding requests.
  const client = new QueryClient()
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  )
  return renderHook(hook, { wrapper, initialProps: '' })
}

// Pages hold 50 numbers. A total of 50 ends with the first page, as 0 + 50 is not below 50, while
// 120 needs the offsets 0, 50 and 100.
it.each([
  [50, 1],
  [120, 3],
])('fetches %i phone numbers with %i requests', async (total, expected) => {
  count = total
  const { result } = renderQuery(useGetAllPhoneNumbers)
  await waitFor(() => expect(result.current.data).toHaveLength(total))
  expect(requests).toHaveLength(expected)
})

it('stops fetching an endless list and reports it', async () => {
  // With an infinite count, each page is full and has a next one, so only the offset limit ends
  // the loop.
  count = Number.POSITIVE_INFINITY
  const { result } = renderQuery(useGetAllPhoneNumbers)
  // The offsets 0 to 50,000 in steps of 50 make 1,001 pages, and 1,001 times 50 is 50,050.
  await waitFor(() => expect(result.current.data).toHaveLength(50_050), { timeout: 10_000 })
  expect(captureException).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ message: expect.stringContaining('LimitError: useGetAllPhoneNumbers') }),
  )
})

it('returns an empty list without a request if no PBX is selected', async () => {
  // This session has no `pbxId`, so the hook falls back to 0 and answers without the transport.
  getDefaultStore().set(userSessionDataAtom, { sessionUser: { id: '12' } })
  const { result } = renderQuery(useAllPhoneNumbersSingle)
  await waitFor(() => expect(result.current.isSuccess).toBe(true))
  expect([result.current.data, requests]).toEqual([[], []])
})

it('fetches search results in pages, and caches them for each search', async () => {
  count = 60
  const { result, rerender } = renderQuery(search => usePhoneNumbersSearch({ search }))
  await waitFor(() => expect(result.current.data).toHaveLength(50))
  await act(() => result.current.fetchNextPage())
  await waitFor(() => expect(result.current.data).toHaveLength(60))
  rerender('main')
  await waitFor(() => expect(result.current.data).toHaveLength(50))
  // The second page starts at 49, one entry before the end of the first. It brings 11 entries, and
  // the repeated id 49 is dropped: 50 + 11 - 1 = 60. An empty search is left out of the request,
  // hence null.
  expect(requests.map(query => [query.get('search'), query.get('offset')])).toEqual([
    [null, '0'],
    [null, '49'],
    ['main', '0'],
  ])
  // Both pages of the first search are still cached under its key, so they show without waiting.
  rerender('')
  expect(result.current.data).toHaveLength(60)
})
