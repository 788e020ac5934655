// Calendar dates and local times.
import {
  CalendarDate,
  type CalendarDateTime,
  toCalendarDate,
  toCalendarDateTime,
  today,
} from '@internationalized/date'

/** Returns the latest year that users can enter. */
export function getMaxInputYear(): number {
  return new Date().getFullYear()
}

/** Returns the current date in a time zone, by default that of this computer. */
export function getToday(timeZone?: string): CalendarDate {
  return timeZone ? today(timeZone) : toCalendarDate(toLocalCalendarDateTime(new Date()))
}

export function startOfDay(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate())
}

/** Returns the last millisecond of the day. */
export function getEndOfCalendarDate(date: CalendarDate): CalendarDateTime {
  return toCalendarDateTime(date.add({ days: 1 })).subtract({ milliseconds: 1 })
}

/**
 * Converts an instant to local time. If a daylight saving change skips midnight, the day starts at one o'clock. Its
 * first moment is returned as midnight all the same.
 */
export function toLocalCalendarDateTime(instant: Date): CalendarDateTime {
  const midnight = toCalendarDateTime(
    new CalendarDate(instant.getFullYear(), instant.getMonth() + 1, instant.getDate()),
  )
  if (instant.getTime() === startOfDay(instant).getTime()) return midnight
  return midnight.set({
    hour: instant.getHours(),
    minute: instant.getMinutes(),
    second: instant.getSeconds(),
    millisecond: instant.getMilliseconds(),
  })
}

/** Converts a local time to an instant. */
export function calendarDateTimeToDate({
  year,
  month,
  day,
  hour,
  minute,
  second,
  millisecond,
}: CalendarDateTime): Date {
  return new Date(year, month - 1, day, hour, minute, second, millisecond)
}

/** Returns the age in whole years, or undefined if `dateOfBirth` does not start with a date such as `1990-12-31`. */
export function getAgeInYears(dateOfBirth: string, now = new Date()): number | undefined {
  const [year, month, day] = (/^(\d{4})-(\d{2})-(\d{2})/.exec(dateOfBirth) ?? []).slice(1).map(Number)
  if (year === undefined || month === undefined || day === undefined) return undefined
  const hadBirthday = now.getMonth() + 1 > month || (now.getMonth() + 1 === month && now.getDate() >= day)
  return now.getFullYear() - year - (hadBirthday ? 0 : 1)
}
