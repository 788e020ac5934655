/*
 * Takes the clock banner through a call and a dismissal with fake timers. Visibility is read from
 * the last value reported to `onShowCallback`, the same signal that the stack uses.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { removeCall, upsertCall } from '@/telephony/calls/call-list'
import * as clock from '../clock-skew/use-clock-skew'
import { ClockSkewBanner } from './clock-skew-banner'

const DAY_MS = 24 * 60 * 60_000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('warns unless there is a call, and again eight days after it was dismissed', () => {
  // The skew stays the same throughout, so only the call and the dismissal can change the result.
  vi.spyOn(clock, 'useClockSkew').mockReturnValue({ isClockSkewed: true, skewMs: 600_000 })
  vi.spyOn(Logger.prototype, 'info').mockImplementation(() => {})
  const onShowCallback = vi.fn()
  render(<ClockSkewBanner onShowCallback={onShowCallback} />)
  const isShown = () => onShowCallback.mock.lastCall?.[0]
  expect(isShown()).toBe(true)

  // The call only rings and isn't answered, which is enough to hide the banner.
  const call = { isOnHold: false, isMuted: false, callSource: 'softphone', direction: 'inbound' } as const
  act(() =>
    upsertCall({ ...call, callUuid: 'a', status: 'RINGING', number: '1', name: null, startTime: null }),
  )
  expect(isShown()).toBe(false)
  act(() => removeCall('a'))
  expect(isShown()).toBe(true)

  fireEvent.click(screen.getByRole('button', { name: 'Dismiss' }))
  // Stops one millisecond before the eight days are over. The next millisecond brings the banner
  // back, which fixes the exact limit and shows that a timer ends the dismissal without another
  // event.
  act(() => void vi.advanceTimersByTime(8 * DAY_MS - 1))
  expect([isShown(), screen.queryByRole('status')]).toEqual([false, null])
  act(() => void vi.advanceTimersByTime(1))
  expect(isShown()).toBe(true)
})
