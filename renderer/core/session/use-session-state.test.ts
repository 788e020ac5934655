/*
 * Counts the requests for one PBX while hooks mount, to check when a stored session is loaded
 * again.
 */
import { renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { getLegacyApiClient } from './service-client'
import { useSessionState } from './use-session-state'
import { userSessionDataAtom } from './user-session-record'

it('reloads a stored session once per page load, and only with `canAutoRefresh`', () => {
  // The request never settles, so the load stays pending and `isLoading` is still true at the end.
  const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get').mockReturnValue(new Promise(() => {}))
  const loads = () => get.mock.calls.filter(([path]) => path === '/app/v1/pbxes/7/').length
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '12' } })
  renderHook(() => useSessionState())
  expect(loads()).toBe(0)

  const first = renderHook(() => useSessionState({ canAutoRefresh: true }))
  // A second component must not start another load.
  renderHook(() => useSessionState({ canAutoRefresh: true }))
  expect([loads(), first.result.current.isLoading]).toEqual([1, true])
})
