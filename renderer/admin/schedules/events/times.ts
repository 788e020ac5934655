// Reads and formats the times of schedules, which are stored as in iCalendar.
import { Temporal } from 'temporal-polyfill'

const DATE_LENGTH = 10

/** Reads an instant, or a date or local time in `eventZone`, as a time in `targetZone`. Throws for other texts. */
export function toZonedDateTime(text: string, eventZone: string, targetZone: string): Temporal.ZonedDateTime {
  const extended = toExtendedIso(text)
  if (text.includes('Z')) return Temporal.Instant.from(extended).toZonedDateTimeISO(targetZone)
  const isDate = text.length <= DATE_LENGTH && !text.includes('T')
  const local = isDate
    ? Temporal.PlainDate.from(extended).toZonedDateTime(eventZone)
    : Temporal.PlainDateTime.from(extended).round('second').toZonedDateTime(eventZone)
  return local.withTimeZone(targetZone)
}

/** Returns `2027-03-01T09:00:00` for `20270301T090000`. */
function toExtendedIso(text: string): string {
  return text.replace(
    /^(\d{4})(\d{2})(\d{2})(?:T(\d{2})(\d{2})(\d{2}))?/,
    (_text, year, month, day, hour, minute, second) =>
      `${year}-${month}-${day}${hour ? `T${hour}:${minute}:${second}` : ''}`,
  )
}

/** Formats a local time as events store it: `20270301T090000`. */
export function formatBasicIsoDateTime(time: Temporal.PlainDateTime): string {
  return time.toString({ smallestUnit: 'second' }).replace(/[-:]/g, '')
}

/** Changes the time of all dates in a list, which are separated by commas. `minutes` is counted from midnight. */
export function replaceTimes(
  list: string,
  minutes: number,
  eventZone: string,
  targetZone: string = eventZone,
): string {
  return list
    .split(',')
    .map(entry => toZonedDateTime(entry.trim(), eventZone, targetZone).toPlainDate())
    .map(date => formatBasicIsoDateTime(date.toPlainDateTime().add({ minutes })))
    .join()
}

export const MINUTES_IN_DAY = 1440

export function toMinuteOfDay({ hour, minute }: { hour: number; minute: number }): number {
  return hour * 60 + minute
}

/** Returns a time such as "9:00 am". The end of a day is "12:00 am", like its start. */
export function formatMinuteOfDay(minutes: number, form: 'long' | 'short' = 'long'): string {
  const hour = Math.floor(minutes / 60) % 24
  const time = `${hour % 12 || 12}:${String(minutes % 60).padStart(2, '0')}`
  return form === 'short' ? time : `${time} ${hour < 12 ? 'am' : 'pm'}`
}
