/*
 * Runs do-not-disturb on a fake clock, from choosing a duration to the timer that clears the
 * stored end. The web phone is enabled before each test, because `useIsDoNotDisturbOn` reports off
 * without it. Assertions mostly read local storage directly, where a missing field means off and
 * null means on without an end.
 */
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { telemetry } from '@/core/analytics/tracker'
import {
  DoNotDisturbDuration,
  isBeforeDoNotDisturbEnd,
  setDoNotDisturb,
  useDoNotDisturbTimer,
  useIsDoNotDisturbOn,
} from './do-not-disturb'
import { enableWebPhoneForTest } from './mock-web-phone'

const HOUR_MS = 3_600_000
const track = vi.spyOn(telemetry, 'track')

beforeEach(() => {
  // Months count from 0, so this is 9 March, 23:30 local time, half an hour before `TOMORROW`
  // ends.
  vi.useFakeTimers({ now: new Date(2026, 2, 9, 23, 30) })
  track.mockClear()
  enableWebPhoneForTest()
})
afterEach(() => void vi.useRealTimers())

const getStoredEnd = () =>
  JSON.parse(localStorage.getItem('app-settings') ?? '{}').webPhone?.doNotDisturbTimestamp
/**
 * Bypasses `setDoNotDisturb`, so an end in the past can be stored and nothing is tracked.
 * `isEnabled` must be included, as a missing field would get its default, false.
 */
const storeEnd = (doNotDisturbTimestamp: string | null) =>
  localStorage.setItem(
    'app-settings',
    JSON.stringify({ webPhone: { isEnabled: true, doNotDisturbTimestamp } }),
  )

it('stores the end time and tracks each change', () => {
  setDoNotDisturb(DoNotDisturbDuration.TOMORROW)
  expect(getStoredEnd()).toBe(new Date(2026, 2, 10).toISOString())
  setDoNotDisturb(DoNotDisturbDuration.INDEFINITE)
  expect(getStoredEnd()).toBeNull()
  setDoNotDisturb()
  expect(getStoredEnd()).toBeUndefined()
  // The constants are tracked as they are, so -1 and 0 are not durations here.
  expect(track.mock.calls).toEqual([
    ['wp', 'dnd_on', { hours: -1 }],
    ['wp', 'dnd_on', { hours: 0 }],
    ['wp', 'dnd_off'],
  ])
})

it('ends once, after the duration that was selected last', () => {
  const { result } = renderHook(() => {
    useDoNotDisturbTimer()
    return useIsDoNotDisturbOn()
  })
  act(() => setDoNotDisturb(DoNotDisturbDuration.TWO_HOURS))
  // The new end makes the effect clean up the timer of the first choice.
  act(() => setDoNotDisturb(DoNotDisturbDuration.HALF_HOUR))
  act(() => void vi.advanceTimersByTime(HOUR_MS / 2 - 1))
  expect(result.current).toBe(true)
  act(() => void vi.advanceTimersByTime(1))
  expect([result.current, getStoredEnd()]).toEqual([false, undefined])
  // Goes past the two hours chosen first. A leftover timer would track a second `dnd_off`.
  act(() => void vi.advanceTimersByTime(2 * HOUR_MS))
  expect(track.mock.calls.filter(([, event]) => event === 'dnd_off')).toHaveLength(1)
})

it('ends if the time passed while no page was open or the computer was asleep', () => {
  // Already over by 1 ms, so the first check in the effect turns it off without setting a timer.
  storeEnd(new Date(Date.now() - 1).toISOString())
  renderHook(() => useDoNotDisturbTimer())
  expect(getStoredEnd()).toBeUndefined()

  act(() => setDoNotDisturb(DoNotDisturbDuration.ONE_HOUR))
  const end = getStoredEnd()
  // While a computer sleeps, its clock continues but timers don't.
  vi.setSystemTime(Date.now() + 2 * HOUR_MS)
  expect(isBeforeDoNotDisturbEnd(end)).toBe(false)
  // Checks are at most a minute apart, so the next one notices the jump of the clock.
  act(() => void vi.advanceTimersByTime(60_000))
  expect(getStoredEnd()).toBeUndefined()
})

it('ends on time although the clock is set back', () => {
  renderHook(() => useDoNotDisturbTimer())
  act(() => setDoNotDisturb(DoNotDisturbDuration.HALF_HOUR))
  // By the clock, the end is now 5.5 hours away. The timer also measures elapsed time and takes
  // the smaller remainder, still 30 minutes.
  vi.setSystemTime(Date.now() - 5 * HOUR_MS)
  act(() => void vi.advanceTimersByTime(HOUR_MS / 2 - 1))
  expect(getStoredEnd()).toBeDefined()
  act(() => void vi.advanceTimersByTime(1))
  expect(getStoredEnd()).toBeUndefined()
})

it('continues indefinitely if it has no end time', () => {
  storeEnd(null)
  const { result } = renderHook(() => {
    useDoNotDisturbTimer()
    return useIsDoNotDisturbOn()
  })
  act(() => void vi.advanceTimersByTime(100 * HOUR_MS))
  expect(result.current).toBe(true)
})
