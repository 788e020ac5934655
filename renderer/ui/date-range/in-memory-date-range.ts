import { parseDate } from '@internationalized/date'
import { useState } from 'react'
import { useCurrentDate } from '@/core/page/today'
import { DATE_RANGE_PRESETS, type DateTimeRange, findDateRangePresetName } from './date-range-presets'
import { EXTENDED_DATE_RANGE_PRESET_NAMES } from './date-time-range-button'

/**
 * Returns the range of a page and its setter, for a `DateTimeRangeButton`. Presets such as "today" are updated at
 * midnight while the page is open. Without `initialPreset`, the range is empty at first. The time zone is that of this
 * computer unless `timeZone` is set. The range isn't stored in the URL, unlike that of `useDateRangeSearchParams`.
 */
export function useInMemoryDateRange(
  initialPreset?: (typeof EXTENDED_DATE_RANGE_PRESET_NAMES)[number],
  timeZone?: string,
) {
  const today = useCurrentDate(timeZone)
  const [day, setDay] = useState(today)
  const [range, setRange] = useState<DateTimeRange>(() =>
    DATE_RANGE_PRESETS[initialPreset ?? 'empty'](parseDate(today)),
  )
  if (day !== today) {
    const preset = findDateRangePresetName(range, EXTENDED_DATE_RANGE_PRESET_NAMES, parseDate(day))
    if (preset) setRange(DATE_RANGE_PRESETS[preset](parseDate(today)))
    setDay(today)
  }
  return [range, setRange] as const
}
