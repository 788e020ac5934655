// The range of a report, as it was chosen and as the service is asked for it. What stands in the fields is read by the
// clock of the PBX: nine o'clock is nine o'clock there, wherever the report is looked at.
import { CalendarDateTime, now, toZoned } from '@internationalized/date'
import { TimeConstants } from '@/core/formats/durations'
import type { DateTimeRange } from '@/ui/date-range/date-range-presets'

const MOST_DAYS = 366
const FEW_DAYS = 4

export interface ReportPeriod {
  /** In UTC. */
  start: string
  end: string
  /** What a bar of a chart stands for. */
  unit: 'hour' | 'day'
}

/** Why there is nothing to ask for. */
export type PeriodFault = 'missing' | 'invalid' | 'tooLarge'

export function readPeriod({ after, before }: DateTimeRange, timeZone: string): ReportPeriod | PeriodFault {
  if (!after && !before) return 'missing'
  if (!after || !before) return 'invalid'
  const { start, end } = toUtcHourRange(after, before, timeZone)
  if (end < start) return 'invalid'
  const days = (before.getTime() - after.getTime()) / TimeConstants.dayInMilliseconds
  if (Math.ceil(days) > MOST_DAYS) return 'tooLarge'
  return { start: start.toISOString(), end: end.toISOString(), unit: days < FEW_DAYS ? 'hour' : 'day' }
}

/** What the clocks of the zone show now, written as a local date. */
export function getNowIn(timeZone: string): Date {
  const { year, month, day, hour, minute, second } = now(timeZone)
  return new Date(year, month - 1, day, hour, minute, second)
}

/** Whole hours, up to the last second of the last one. */
function toUtcHourRange(after: Date, before: Date, timeZone: string) {
  const last = toHour(before)
  const isWhole = before.getMinutes() + before.getSeconds() + before.getMilliseconds() === 0
  const end = toZoned(isWhole ? last : last.add({ hours: 1 }), timeZone).subtract({ seconds: 1 })
  return { start: toZoned(toHour(after), timeZone).toDate(), end: end.toDate() }
}

function toHour(date: Date): CalendarDateTime {
  return new CalendarDateTime(date.getFullYear(), date.getMonth() + 1, date.getDate(), date.getHours())
}
