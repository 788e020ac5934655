import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { useLogger } from './use-logger'
import { userSessionDataAtom } from './user-session-record'

it('logs for the user once the PBX is chosen, and sends what waits before it changes or goes', () => {
  const flushed: Logger[] = []
  vi.spyOn(Logger.prototype, 'flush').mockImplementation(async function (this: Logger) {
    flushed.push(this)
  })
  const { result, unmount } = renderHook(() => useLogger('FaxPage'))
  const before = result.current.logger
  expect(before).toMatchObject({ tag: 'FaxPage', cloudwatchMetadata: undefined })

  act(() => getDefaultStore().set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '12' } }))
  const after = result.current.logger
  expect(after.cloudwatchMetadata).toEqual({ pbxId: 7, userId: 12 })
  unmount()
  expect(flushed).toEqual([before, after])
})
