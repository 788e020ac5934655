import { QueryClientProvider, useQuery } from '@tanstack/react-query'
import { act, renderHook, waitFor } from '@testing-library/react'
import type { PropsWithChildren } from 'react'
import { afterEach, expect, it, vi } from 'vitest'
import { findInCachedLists } from '@/core/cache/paged-list'
import { queryClient } from '@/core/cache/query-client'
import type { FaxRecord } from '@/core/service/faxes'
import { getLegacyApiClient } from '@/core/session/service-client'
import { faxQuery, infiniteFaxListQuery, unreadFaxCountQuery, useSetFaxRead } from './fax-queries'

const PBX = 7
const http = getLegacyApiClient().getHttpTransport()
const get = vi.spyOn(http, 'get')
const createResponse = (data: unknown) => ({ ok: true, status: 200, data }) as never
const mockResponse = (data: unknown) => get.mockResolvedValueOnce(createResponse(data))
const createPage = (...results: unknown[]) => ({
  count: results.length,
  next: null,
  previous: null,
  results,
})

const wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
)

afterEach(() => {
  queryClient.clear()
  vi.useRealTimers()
})

it('fetches a fax without a machine, but not a fax in a machine of another PBX', async () => {
  mockResponse({ id: 1, extension: null })
  await expect(queryClient.fetchQuery(faxQuery(PBX, 1))).resolves.toMatchObject({ id: 1 })

  mockResponse({ id: 2, extension: { id: 30, name: 'Front desk' } })
  mockResponse(createPage())
  await expect(queryClient.fetchQuery(faxQuery(PBX, 2))).rejects.toMatchObject({ status: 404 })
})

it('marks a fax as read in lists that are not refetched', async () => {
  const list = infiniteFaxListQuery(PBX, {})
  mockResponse(createPage({ id: 1, read_at: null }))
  await queryClient.fetchInfiniteQuery(list)
  vi.spyOn(http, 'put').mockResolvedValue(createResponse({ read_at: '2026-03-09T15:00:00Z' }))

  const { result } = renderHook(() => useSetFaxRead(PBX, 1), { wrapper })
  await act(() => result.current.mutateAsync(true))
  expect(findInCachedLists<FaxRecord>(list.queryKey, 1)?.read_at).toBe('2026-03-09T15:00:00Z')
})

it('refetches the number of unread faxes when the user returns to the window', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  mockResponse({ ...createPage(), count: 3 })
  const { result } = renderHook(() => useQuery(unreadFaxCountQuery(PBX)), { wrapper })
  await waitFor(() => expect(result.current.data).toBe(3))

  vi.setSystemTime(Date.now() + 2 * 60_000)
  mockResponse({ ...createPage(), count: 4 })
  act(() => void window.dispatchEvent(new Event('focus')))
  await waitFor(() => expect(result.current.data).toBe(4))
})
