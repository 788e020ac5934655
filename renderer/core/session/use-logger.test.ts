import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { createUserLogger, useLogger } from './use-logger'
import { clearUserSession, userSessionDataAtom } from './user-session-record'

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

it('writes for whoever is signed in when a line comes, however old the logger is', () => {
  const store = getDefaultStore()
  clearUserSession()
  const logger = createUserLogger('Webphone')
  expect(logger.cloudwatchMetadata).toBeUndefined()
  for (const pbxId of [7, 8]) {
    store.set(userSessionDataAtom, { pbxId, sessionUser: { id: '12' } })
    expect(logger.cloudwatchMetadata).toEqual({ pbxId, userId: 12 })
  }
})
