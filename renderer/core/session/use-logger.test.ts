import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { createUserLogger, useLogger } from './use-logger'
import { clearUserSession, userSessionDataAtom } from './user-session-record'

it('adds the user once a PBX is selected, and flushes when the user changes or the component unmounts', () => {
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

it('logs for the user who is signed in at the time of the message', () => {
  const store = getDefaultStore()
  clearUserSession()
  const logger = createUserLogger('Webphone')
  expect(logger.cloudwatchMetadata).toBeUndefined()
  for (const pbxId of [7, 8]) {
    store.set(userSessionDataAtom, { pbxId, sessionUser: { id: '12' } })
    expect(logger.cloudwatchMetadata).toEqual({ pbxId, userId: 12 })
  }
})
