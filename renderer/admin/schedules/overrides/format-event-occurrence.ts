import type { EventOccurrence } from '../events/schedule-event'
import { toMinuteOfDay } from '../events/times'

/** Returns "Mar 1, 2027" or "Mar 1 – 3, 2027", with times unless the occurrence covers whole days. */
export function formatEventOccurrence({ start, end }: EventOccurrence): string {
  const isAllDay = toMinuteOfDay(start) === 0 && toMinuteOfDay(end) === 0
  const last = isAllDay ? end.subtract({ minutes: 1 }) : end
  const format = new Intl.DateTimeFormat('en-US', {
    dateStyle: 'medium',
    ...(!isAllDay && { timeStyle: 'short' as const }),
    timeZone: start.timeZoneId,
  })
  return format.formatRange(start.epochMilliseconds, last.epochMilliseconds)
}
