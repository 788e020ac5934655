// Stores the date range of a page in its URL, so that a shared link shows the same range: either the name of a preset,
// which is relative to the day on which the link is opened, or the bounds as timestamps.
import { type CalendarDate, type CalendarDateTime, toCalendarDate } from '@internationalized/date'
import { useState } from 'react'
import { getEndOfCalendarDate, startOfDay, toLocalCalendarDateTime } from '@/core/formats/dates'
import { useSearchParamsState } from '@/core/page/search-params'
import {
  DATE_RANGE_PRESETS,
  type DateTimeRange,
  dateTimeRangeToDates,
  findDateRangePresetName,
} from './date-range-presets'

const PRESET_NAMES = {
  today: 'today',
  yesterday: 'yesterday',
  last_7_days: 'last7Days',
  last_14_days: 'last14Days',
  last_30_days: 'last30Days',
  last_60_days: 'last60Days',
  last_90_days: 'last90Days',
} as const

const PARAMETERS = ['date_range', 'aftr', 'bfr']

/** Returns the latest range from the URL or the setter. It is undefined until there was one. */
export function useDateRangeSearchParams(): [DateTimeRange | undefined, (range: DateTimeRange) => void] {
  const [params, setParams] = useSearchParamsState()
  const serialized = PARAMETERS.map(name => params.get(name)).join()
  const [state, setState] = useState(() => ({ serialized, range: readDateRangeParams(params) }))
  if (serialized !== state.serialized)
    setState({ serialized, range: readDateRangeParams(params) ?? state.range })

  const setDateRange = (range: DateTimeRange) => {
    setState({ serialized, range })
    // The URL without a range is replaced, so that the back button skips it.
    setParams(current => getParamsWithDateRange(current, range), { replace: !readDateRangeParams(params) })
  }
  return [state.range, setDateRange]
}

export function readDateRangeParams(params: URLSearchParams, now?: CalendarDate): DateTimeRange | undefined {
  const name = params.get('date_range')
  if (name !== null) {
    const preset = Object.entries(PRESET_NAMES).find(([token]) => token === name)?.[1]
    return preset && DATE_RANGE_PRESETS[preset](now)
  }
  const from = parseInstant(params.get('aftr'))
  const after = from && toLocalCalendarDateTime(from)
  const before = parseBeforeParam(params.get('bfr'))
  return after || before ? { after, before } : undefined
}

/** Returns a copy of the parameters with this range instead of the previous one. */
export function getParamsWithDateRange(params: URLSearchParams, range: DateTimeRange): URLSearchParams {
  const next = new URLSearchParams(params)
  for (const name of PARAMETERS) next.delete(name)
  const preset = findDateRangePresetName(range, Object.values(PRESET_NAMES))
  const token = Object.entries(PRESET_NAMES).find(([, name]) => name === preset)?.[0]
  if (token) {
    next.set('date_range', token)
  } else {
    const { after, before } = dateTimeRangeToDates(range)
    if (after) next.set('aftr', String(after.getTime()))
    if (before) next.set('bfr', String(before.getTime()))
  }
  return next
}

/** Parses the end of a range. Midnight at the start of a day stands for the end of that day. */
function parseBeforeParam(text: string | null): CalendarDateTime | undefined {
  const instant = parseInstant(text)
  if (!instant) return undefined
  const time = toLocalCalendarDateTime(instant)
  return instant.getTime() === startOfDay(instant).getTime()
    ? getEndOfCalendarDate(toCalendarDate(time))
    : time
}

function parseInstant(text: string | null): Date | undefined {
  const instant = new Date(text && /^\d+$/.test(text) ? Number(text) : Number.NaN)
  return Number.isNaN(instant.getTime()) ? undefined : instant
}
