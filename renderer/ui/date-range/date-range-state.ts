import { useState } from 'react'
import { useToday } from '@/core/page/today'
import { DATE_RANGE_PRESETS, type DateTimeRange, findPreset } from './date-range-presets'
import { EXTENDED_PRESETS } from './date-time-range-button'

/**
 * The range of a page, for a `DateTimeRangeButton`. On another day "today" is another range, also where nobody touches
 * the page; `getNow` is the present where the range counts.
 */
export function useDateRange(first: (typeof EXTENDED_PRESETS)[number], getNow?: () => Date) {
  const today = useToday(getNow)
  const [day, setDay] = useState(today)
  const [range, setRange] = useState<DateTimeRange>(() => DATE_RANGE_PRESETS[first](new Date(today)))
  if (day !== today) {
    const preset = findPreset(range, EXTENDED_PRESETS, new Date(day))
    if (preset) setRange(DATE_RANGE_PRESETS[preset](new Date(today)))
    setDay(today)
  }
  return [range, setRange] as const
}
