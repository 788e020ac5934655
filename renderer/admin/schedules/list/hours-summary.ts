import type { ScheduleEventRecord } from '@/core/service/schedules'
import { readOpeningHoursSlots } from '../events/schedule-event'
import { formatMinuteOfDay } from '../events/times'

type Summary = { kind: 'hours'; text: string } | { kind: 'vary' } | { kind: 'none' }

/** Returns the hours as text if all open days have the same hours, without a break. Otherwise only says why not. */
export function getOpeningHoursSummary(records: readonly ScheduleEventRecord[], timeZone: string): Summary {
  const slots = records.flatMap(record => readOpeningHoursSlots(record, timeZone))
  const [first] = slots
  if (!first) return { kind: 'none' }
  const isSame = slots.every(({ start, end }) => start === first.start && end === first.end)
  const days = new Set(slots.map(({ day }) => day))
  return isSame && days.size === slots.length
    ? { kind: 'hours', text: `${formatMinuteOfDay(first.start)} - ${formatMinuteOfDay(first.end)}` }
    : { kind: 'vary' }
}
