import { parseDate } from '@internationalized/date'
import { useState } from 'react'
import { useDateIn } from '@/core/page/today'
import { DATE_RANGE_PRESETS, type DateTimeRange, findPreset } from './date-range-presets'
import { EXTENDED_PRESETS } from './date-time-range-button'

/**
 * The range of a page, for a `DateTimeRangeButton`. On another day "today" is another range, also where nobody touches
 * the page. It counts by the clock of the time zone, or of this computer.
 */
export function useDateRange(first: (typeof EXTENDED_PRESETS)[number], timeZone?: string) {
  const today = useDateIn(timeZone)
  const [day, setDay] = useState(today)
  const [range, setRange] = useState<DateTimeRange>(() => DATE_RANGE_PRESETS[first](parseDate(today)))
  if (day !== today) {
    const preset = findPreset(range, EXTENDED_PRESETS, parseDate(day))
    if (preset) setRange(DATE_RANGE_PRESETS[preset](parseDate(today)))
    setDay(today)
  }
  return [range, setRange] as const
}
