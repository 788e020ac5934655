// The times of a schedule: texts as calendars exchange them, read on the clocks of a zone.
import { Temporal } from 'temporal-polyfill'

const DAY_LENGTH = 10

/** An instant, a date, or the time of a clock in the event's zone; seen from the other one. Throws for any other text. */
export function toZonedDateTime(text: string, eventZone: string, targetZone: string): Temporal.ZonedDateTime {
  const extended = toExtended(text)
  if (text.includes('Z')) return Temporal.Instant.from(extended).toZonedDateTimeISO(targetZone)
  const isDate = text.length <= DAY_LENGTH && !text.includes('T')
  const local = isDate
    ? Temporal.PlainDate.from(extended).toZonedDateTime(eventZone)
    : Temporal.PlainDateTime.from(extended).round('second').toZonedDateTime(eventZone)
  return local.withTimeZone(targetZone)
}

/** `20270301T090000` is `2027-03-01T09:00:00`. */
function toExtended(text: string): string {
  return text.replace(
    /^(\d{4})(\d{2})(\d{2})(?:T(\d{2})(\d{2})(\d{2}))?/,
    (_text, year, month, day, hour, minute, second) =>
      `${year}-${month}-${day}${hour ? `T${hour}:${minute}:${second}` : ''}`,
  )
}

/** The form in which events are stored: the time of a clock, without its zone. */
export function toBasicText(time: Temporal.PlainDateTime): string {
  return time.toString({ smallestUnit: 'second' }).replace(/[-:]/g, '')
}

export const MINUTES_IN_DAY = 1440

export function toMinutes({ hour, minute }: { hour: number; minute: number }): number {
  return hour * 60 + minute
}

/** 9:00 am; the end of a day is 12:00 am as well. */
export function describeMinutes(minutes: number, form: 'long' | 'short' = 'long'): string {
  const hour = Math.floor(minutes / 60) % 24
  const time = `${hour % 12 || 12}:${String(minutes % 60).padStart(2, '0')}`
  return form === 'short' ? time : `${time} ${hour < 12 ? 'am' : 'pm'}`
}
