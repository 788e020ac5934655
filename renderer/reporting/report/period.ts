// The range of a report, as it was chosen and as the service is asked for it. What stands in the fields is read by the
// clock of the PBX: nine o'clock is nine o'clock there, wherever the report is looked at.
import { type CalendarDateTime, toZoned } from '@internationalized/date'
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
  const days =
    (before.toDate('UTC').getTime() - after.toDate('UTC').getTime()) / TimeConstants.dayInMilliseconds
  if (Math.ceil(days) > MOST_DAYS) return 'tooLarge'
  return { start: start.toISOString(), end: end.toISOString(), unit: days < FEW_DAYS ? 'hour' : 'day' }
}

/** Whole hours, up to the last second of the last one. */
function toUtcHourRange(after: CalendarDateTime, before: CalendarDateTime, timeZone: string) {
  const last = floorToHour(before)
  const end = toZoned(last.compare(before) === 0 ? last : last.add({ hours: 1 }), timeZone)
  return { start: toZoned(floorToHour(after), timeZone).toDate(), end: end.subtract({ seconds: 1 }).toDate() }
}

function floorToHour(time: CalendarDateTime): CalendarDateTime {
  return time.set({ minute: 0, second: 0, millisecond: 0 })
}
