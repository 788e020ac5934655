// Converts the selected date range of a report to the period of its request. The selected times are in the time zone of
// the PBX, wherever the user is.
import { type CalendarDateTime, toZoned } from '@internationalized/date'
import { TimeConstants } from '@/core/formats/durations'
import type { DateTimeRange } from '@/ui/date-range/date-range-presets'

const MAX_DAYS = 366
const MIN_DAYS_FOR_DAILY_BARS = 4

export interface ReportPeriod {
  /** ISO 8601, in UTC. */
  start: string
  end: string
  /** The time that one bar of a chart covers. */
  unit: 'hour' | 'day'
}

/** Why no report can be requested for a date range. */
export type InvalidReportPeriodReason = 'missing' | 'invalid' | 'tooLarge'

export function toReportPeriod(
  { after, before }: DateTimeRange,
  timeZone: string,
): ReportPeriod | InvalidReportPeriodReason {
  if (!after && !before) return 'missing'
  if (!after || !before) return 'invalid'
  const { start, end } = toUtcHourRange(after, before, timeZone)
  if (end < start) return 'invalid'
  const days =
    (before.toDate('UTC').getTime() - after.toDate('UTC').getTime()) / TimeConstants.dayInMilliseconds
  if (Math.ceil(days) > MAX_DAYS) return 'tooLarge'
  return {
    start: start.toISOString(),
    end: end.toISOString(),
    unit: days < MIN_DAYS_FOR_DAILY_BARS ? 'hour' : 'day',
  }
}

/** Widens a range to whole hours. The end is the last second of its last hour. */
function toUtcHourRange(after: CalendarDateTime, before: CalendarDateTime, timeZone: string) {
  const last = floorToHour(before)
  const end = toZoned(last.compare(before) === 0 ? last : last.add({ hours: 1 }), timeZone)
  return { start: toZoned(floorToHour(after), timeZone).toDate(), end: end.subtract({ seconds: 1 }).toDate() }
}

function floorToHour(time: CalendarDateTime): CalendarDateTime {
  return time.set({ minute: 0, second: 0, millisecond: 0 })
}
