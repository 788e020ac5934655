import { resetLocalTimeZone, setLocalTimeZone } from '@internationalized/date'
import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { createDateFormatter } from '../formats/date-formatter'
import { useCurrentDateAndZone } from './today'

afterEach(() => {
  vi.useRealTimers()
  resetLocalTimeZone()
})

it('formats times in the new time zone after a journey', () => {
  vi.useFakeTimers({ now: Date.parse('2027-01-04T12:00:00Z') })
  // The time zone that the app has noted before the journey.
  setLocalTimeZone('Asia/Tokyo')
  const { format } = createDateFormatter('en-US', { timeStyle: 'short' })
  const { result } = renderHook(() => useCurrentDateAndZone())
  expect([result.current, format(Date.now())]).toEqual([expect.stringContaining('Tokyo'), '9:00 PM'])
  act(() => void vi.advanceTimersByTime(30_000))
  const { timeZone } = new Intl.DateTimeFormat().resolvedOptions()
  expect(result.current).toBe(`2027-01-04 ${timeZone}`)
  expect(format(Date.now())).toBe(new Date().toLocaleTimeString('en-US', { timeStyle: 'short' }))
})
