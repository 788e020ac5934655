import type { ScheduleEventRecord } from '@/core/service/schedules'
import { readWeeklySlots } from '../events/schedule-event'
import { formatMinutes } from '../events/times'

type Summary = { kind: 'hours'; text: string } | { kind: 'vary' } | { kind: 'none' }

/** Returns the hours as text if they are the same on all open days. */
export function summarizeHours(records: readonly ScheduleEventRecord[], timeZone: string): Summary {
  const slots = records.flatMap(record => readWeeklySlots(record, timeZone))
  const [first] = slots
  if (!first) return { kind: 'none' }
  const isSame = slots.every(({ start, end }) => start === first.start && end === first.end)
  const days = new Set(slots.map(({ day }) => day))
  return isSame && days.size === slots.length
    ? { kind: 'hours', text: `${formatMinutes(first.start)} - ${formatMinutes(first.end)}` }
    : { kind: 'vary' }
}
