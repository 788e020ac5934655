/*
 * Tests how a changed record spreads to cached queries and to the session. Each test puts data
 * into the shared query client, subscribes an observer in place of a mounted component, triggers
 * the invalidation and reads the cache. The client and the session outlive a test, so both are
 * cleared after each one.
 */
import { QueryObserver } from '@tanstack/react-query'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { clearUserSession, userSessionDataAtom } from '@/core/session/user-session-record'
import { changeRecord, invalidateRecords } from './changes'
import { getExtensionsKeyPrefix } from './extensions'
import { getLocationsKeyPrefix } from './locations'
import { getPlaylistsKeyPrefix } from './playlists'

const PBX = 7

afterEach(() => {
  queryClient.clear()
  clearUserSession()
})

/** Shows a record, as a mounted component does. */
function showQuery(queryKey: unknown[], queryFn: () => Promise<unknown>) {
  queryClient.setQueryData(queryKey, 'cached')
  return new QueryObserver(queryClient, { queryKey, queryFn }).subscribe(() => {})
}

it('refetches what shows the changed record, and marks as stale what is not in use, also after a failure', async () => {
  const fetchLocations = vi.fn(async () => 'new')
  const unsubscribe = showQuery(getLocationsKeyPrefix(PBX), fetchLocations)
  queryClient.setQueryData(getExtensionsKeyPrefix(PBX), 'cached')
  queryClient.setQueryData(getPlaylistsKeyPrefix(PBX), 'cached')
  const failed = { ok: false, status: 409, data: null, problem: 'CLIENT_ERROR' } as const
  await expect(changeRecord('location', Promise.resolve(failed))).rejects.toBe(failed)
  // `changeRecord` rejects without waiting for the refetch that it starts, so the new data has to
  // be polled for.
  await vi.waitFor(() => expect(queryClient.getQueryData(getLocationsKeyPrefix(PBX))).toBe('new'))
  unsubscribe()
  const isStale = (queryKey: unknown[]) => queryClient.getQueryState(queryKey)?.isInvalidated
  // A location change covers locations and extensions, but not playlists. The observed locations
  // lose their mark by being refetched, the extensions without an observer keep it, and the
  // playlists never get one.
  expect(
    [getLocationsKeyPrefix, getExtensionsKeyPrefix, getPlaylistsKeyPrefix].map(key => isStale(key(PBX))),
  ).toEqual([false, true, false])
  expect(fetchLocations).toHaveBeenCalledTimes(1)
})

it('resolves once the lists in use and the lines of the user have been refetched', async () => {
  const lines = [{ id: 31, name: 'Front desk', number: '1001', type: 'ExtensionLine' }]
  const get = async () => ({ ok: true, status: 200, headers: {}, data: { results: lines } })
  Object.assign(getLegacyApiClient().getHttpTransport(), { get })
  const store = getDefaultStore()
  // Without a PBX id, `invalidateRecords` would skip the user's own lines. The list starts empty,
  // so lines found in it later come from the refetch.
  store.set(userSessionDataAtom, { pbxId: PBX, pbxExtensions: [] })
  const unsubscribe = showQuery(getExtensionsKeyPrefix(PBX), async () => lines)
  await invalidateRecords('extension')
  unsubscribe()
  expect(queryClient.getQueryData(getExtensionsKeyPrefix(PBX))).toEqual(lines)
  expect(store.get(userSessionDataAtom).pbxExtensions).toEqual(lines)
})
