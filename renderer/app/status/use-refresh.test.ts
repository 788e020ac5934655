import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { getScreenReaderAnnouncement } from '@/core/announcements/announcer'
import * as sessions from '@/core/session/load-session'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useReloadSession } from './use-refresh'

it('announces that a refresh takes too long, and allows another one', async () => {
  vi.useFakeTimers()
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  const load = vi.spyOn(sessions, 'reloadSession').mockReturnValueOnce(new Promise(() => {}))
  const { result } = renderHook(useReloadSession)
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
  act(() => result.current.refresh())
  await wait(9_999)
  act(() => result.current.refresh())
  expect([result.current.state, load.mock.calls.length]).toEqual(['refreshing', 1])
  await wait(1)
  expect([result.current.state, getScreenReaderAnnouncement('polite')?.message]).toEqual([
    'failed',
    'Something went wrong. Please try again.',
  ])

  load.mockResolvedValueOnce(true)
  act(() => result.current.refresh())
  await wait(599)
  expect(result.current.state).toBe('refreshing')
  await wait(1)
  expect(result.current.state).toBe('done')
  await wait(1_500)
  expect(result.current.state).toBe('idle')
  getDefaultStore().set(userSessionDataAtom, {})
  vi.restoreAllMocks()
  vi.useRealTimers()
})
