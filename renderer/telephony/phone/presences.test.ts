/*
 * Drives the presence subscriptions with fake timers and a fake client that records the targets it
 * is asked to watch. Registration changes, passing time and ended subscriptions each lead to new
 * requests. The registration outlives a test because the store is shared.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { sipInstanceAtom, sipRegistrationStateAtom } from '../sip/sip-state'
import { presencesAtom, updatePresence, watchTrackedPresences } from './presences'

const store = getDefaultStore()
const watchPresence = vi.fn()

let stop: () => void

beforeEach(() => {
  vi.useFakeTimers()
  store.set(userSessionDataAtom, { pbxId: 7 })
  store.set(sipInstanceAtom, Object.assign(Object.create(null), { watchPresence }))
  stop = watchTrackedPresences()
})
afterEach(() => {
  stop()
  store.set(sipInstanceAtom, undefined)
  vi.useRealTimers()
})

it('subscribes to the parking lots once the phone is registered, and again when a subscription ends', async () => {
  const getWatchedTargets = async (milliseconds: number) => {
    watchPresence.mockClear()
    await vi.advanceTimersByTimeAsync(milliseconds)
    return watchPresence.mock.calls.flat()
  }
  expect(await getWatchedTargets(60_000)).toEqual([])
  store.set(sipRegistrationStateAtom, 'Registered')
  expect(watchPresence).toHaveBeenCalledWith('park+5901')
  // The first lot was requested synchronously; the second follows after the 20 ms pause.
  expect(await getWatchedTargets(100)).toEqual(['park+5902'])
  // Time runs from 60,100 to 180,100 ms here, so the 120,000 ms timer fires once.
  expect(await getWatchedTargets(120_000)).toEqual(['park+5901', 'park+5902'])

  updatePresence('park+5901', 'available')
  watchPresence.mockClear()
  updatePresence('park+5901', 'unknown')
  // A known presence that turns unknown is requested again at once, without passing through the
  // queue.
  expect(watchPresence.mock.calls).toEqual([['park+5901']])
  // The PBX has rejected the subscription. The next renewal tries again.
  updatePresence('park+5901', 'unknown')
  expect(watchPresence).toHaveBeenCalledTimes(1)
})

it('subscribes again to a lot if the phone loses its registration and registers again at once', async () => {
  store.set(sipRegistrationStateAtom, 'Unregistered')
  await vi.advanceTimersByTimeAsync(100)
  watchPresence.mockClear()
  store.set(sipRegistrationStateAtom, 'Registered')
  store.set(sipRegistrationStateAtom, 'Unregistered')
  store.set(sipRegistrationStateAtom, 'Registered')
  await vi.advanceTimersByTimeAsync(100)
  // The first registration takes park+5901 off the queue and requests it. Losing the registration
  // queues it again, behind park+5902, which is still waiting, and the last change adds nothing
  // new.
  expect(watchPresence.mock.calls.flat()).toEqual(['park+5901', 'park+5902', 'park+5901'])
})

it('drops the presence of all lots after switching to another PBX', () => {
  updatePresence('park+5901', 'unavailable')
  stop()
  expect(store.get(presencesAtom).get('park+5901')).toBeUndefined()
})
