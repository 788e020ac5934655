import { CalendarDate, CalendarDateTime } from '@internationalized/date'
import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { DATE_RANGE_PRESETS } from '@/ui/date-range/date-range-presets'
import { useReportDateRangeState } from './report-page-layout'

afterEach(() => vi.useRealTimers())

it('starts with today in the time zone of the PBX, and changes to the next day at midnight there', async () => {
  // In Kiritimati it is 5:30 on the 10th.
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 9, 15, 30) })
  const { result } = renderHook(() => useReportDateRangeState('Pacific/Kiritimati'))
  const read = () => [result.current[0].after, result.current[0].before].map(date => date?.day)
  expect(read()).toEqual([10, 10])
  await act(() => vi.advanceTimersByTimeAsync(19 * 60 * 60_000))
  expect(read()).toEqual([11, 11])

  act(() => result.current[1](DATE_RANGE_PRESETS.last7Days(new CalendarDate(2026, 3, 11))))
  await act(() => vi.advanceTimersByTimeAsync(24 * 60 * 60_000))
  expect(read()).toEqual([5, 12])
  const customRange = { after: new CalendarDateTime(2026, 3, 1), before: new CalendarDateTime(2026, 3, 3) }
  act(() => result.current[1](customRange))
  await act(() => vi.advanceTimersByTimeAsync(24 * 60 * 60_000))
  expect(result.current[0]).toEqual(customRange)
})
