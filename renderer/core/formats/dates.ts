// Calendar dates, and the clocks that show them.
import {
  CalendarDate,
  type CalendarDateTime,
  toCalendarDate,
  toCalendarDateTime,
  today,
} from '@internationalized/date'

/** The latest year that may be typed. */
export function getMaxInputYear(): number {
  return new Date().getFullYear()
}

/** Returns the present day by the clocks of a time zone, or of this computer. */
export function getToday(timeZone?: string): CalendarDate {
  return timeZone ? today(timeZone) : toCalendarDate(readLocalClock(new Date()))
}

export function startOfDay(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate())
}

/** Returns the last millisecond of the day. */
export function endOfDay(date: CalendarDate): CalendarDateTime {
  return toCalendarDateTime(date.add({ days: 1 })).subtract({ milliseconds: 1 })
}

/**
 * Returns what the clocks of this computer show at that moment. They may skip midnight, so that a day begins at one
 * o'clock: the first moment of a day stands for midnight.
 */
export function readLocalClock(instant: Date): CalendarDateTime {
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

/** Returns the moment at which the clocks of this computer show this time. */
export function toInstant({ year, month, day, hour, minute, second, millisecond }: CalendarDateTime): Date {
  return new Date(year, month - 1, day, hour, minute, second, millisecond)
}

/** In whole years, by the calendar; undefined for what is no date. */
export function getAge(dateOfBirth: string, now = new Date()): number | undefined {
  const [year, month, day] = (/^(\d{4})-(\d{2})-(\d{2})/.exec(dateOfBirth) ?? []).slice(1).map(Number)
  if (year === undefined || month === undefined || day === undefined) return undefined
  const hadBirthday = now.getMonth() + 1 > month || (now.getMonth() + 1 === month && now.getDate() >= day)
  return now.getFullYear() - year - (hadBirthday ? 0 : 1)
}
