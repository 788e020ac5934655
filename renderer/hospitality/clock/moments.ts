import { createDateFormatter } from '@/core/formats/date-formatter'

/** Formats a date in the given time zone, such as "Mar 9, 2026, 7:00 AM EDT". Returns invalid dates unchanged. */
export function formatDateTimeInTimeZone(text: string, language: string, timeZone: string): string {
  const moment = new Date(text)
  if (Number.isNaN(moment.getTime())) return text
  const format = createDateFormatter(language, {
    month: 'short',
    day: 'numeric',
    year: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
    hour12: true,
    timeZoneName: 'short',
    timeZone,
  })
  return format.format(moment)
}

/** Formats a date briefly, such as "7:00 AM - Mon, 3/9". Returns invalid dates unchanged. */
export function formatWakeupTime(text: string, language: string, timeZone: string): string {
  const moment = new Date(text)
  if (Number.isNaN(moment.getTime())) return text
  const time = createDateFormatter(language, { hour: 'numeric', minute: '2-digit', timeZone })
  const day = createDateFormatter(language, { weekday: 'short', month: 'numeric', day: 'numeric', timeZone })
  return `${time.format(moment)} - ${day.format(moment)}`
}
