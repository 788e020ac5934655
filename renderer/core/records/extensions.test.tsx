/*
 * Tests both ways of finding deleted extensions, the hook and the one-time fetch, against a fake
 * transport. The hook starts from a cached empty list, so it can't rely on the list alone, while
 * the fetch requests a new list first.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { renderHook, waitFor } from '@testing-library/react'
import { expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { allExtensionsQuery, fetchDeletedExtensionIds, useDeletedExtensionIds } from './extensions'

const PBX = 7
const LISTED = 1
const NEW = 2
const SYSTEM = 98
const DELETED = 3
const UNAVAILABLE = 4

it('regards an extension as deleted only if the service says so, not if a list lacks it', async () => {
  const get = async (address: string) => {
    // The address of a list has no id, which gives NaN and thus the list as the answer.
    const id = Number(/\/extensions\/(\d+)\/$/.exec(address)?.[1])
    if (id === DELETED) return { ok: false, status: 404, data: null }
    if (id === UNAVAILABLE) return { ok: false, status: 503, data: null }
    return { ok: true, status: 200, data: id ? { id } : [{ id: LISTED }] }
  }
  Object.assign(getLegacyApiClient().getHttpTransport(), { get })
  // The cached list is older than the extension with the id `NEW`.
  queryClient.setQueryData(allExtensionsQuery(PBX).queryKey, [])
  const ids = [LISTED, NEW, SYSTEM, DELETED]
  const { result } = renderHook(() => useDeletedExtensionIds(PBX, ids), {
    wrapper: ({ children }) => <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>,
  })
  await waitFor(() => expect([...result.current]).toEqual([DELETED]))
  // The 503 for `UNAVAILABLE` leaves open whether that extension exists, so its id must not be in
  // the result.
  expect([...(await fetchDeletedExtensionIds(PBX, [...ids, UNAVAILABLE]))]).toEqual([DELETED])
})
