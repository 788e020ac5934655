// Dates as people type them: a calendar day, and a time of day on a twelve-hour clock.

export type Meridiem = 'AM' | 'PM'

export interface TimePeriod {
  /** 1 to 12 */
  hours: number
  minutes: number
  meridiem: Meridiem
}

/** That day at that time; at midnight without a time. */
export function combineDateAndTime(date: Date, time?: TimePeriod): Date
export function combineDateAndTime(date: Date | undefined, time?: TimePeriod): Date | undefined
export function combineDateAndTime(date: Date | undefined, time?: TimePeriod): Date | undefined {
  if (!date) return undefined
  const hours = time ? (time.hours % 12) + (time.meridiem === 'PM' ? 12 : 0) : 0
  return new Date(date.getFullYear(), date.getMonth(), date.getDate(), hours, time?.minutes ?? 0)
}

export function toTimePeriod(instant: Date | undefined): TimePeriod | undefined {
  if (!instant) return undefined
  const hours = instant.getHours()
  return { hours: hours % 12 || 12, minutes: instant.getMinutes(), meridiem: hours < 12 ? 'AM' : 'PM' }
}

/** The day itself, or the month's last one where the month is too short for it. */
export function resolveDayOfMonth(day: number, month: number, year: number): number | undefined {
  if (!(day >= 1 && month >= 1 && month <= 12)) return undefined
  return Math.min(day, new Date(year, month, 0).getDate())
}

export function getMonthNumber(date: Date | undefined): number | undefined {
  return date && date.getMonth() + 1
}

/** The latest year that may be typed. */
export function getMaxInputYear(): number {
  return new Date().getFullYear()
}

/** The same time of day on another day; the months and years follow. */
export function addDays(date: Date, count: number): Date {
  const moved = new Date(date)
  moved.setDate(date.getDate() + count)
  return moved
}

export function startOfDay(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate())
}

/** The last millisecond of the day. */
export function endOfDay(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate(), 23, 59, 59, 999)
}

/** Two absent dates count as the same. */
export function isSameDay(date: Date | undefined, other: Date | undefined): boolean {
  return date && other ? startOfDay(date).getTime() === startOfDay(other).getTime() : date === other
}

/** In whole years, by the calendar; undefined for what is no date. */
export function getAge(dateOfBirth: string, now = new Date()): number | undefined {
  const [year, month, day] = (/^(\d{4})-(\d{2})-(\d{2})/.exec(dateOfBirth) ?? []).slice(1).map(Number)
  if (year === undefined || month === undefined || day === undefined) return undefined
  const hadBirthday = now.getMonth() + 1 > month || (now.getMonth() + 1 === month && now.getDate() >= day)
  return now.getFullYear() - year - (hadBirthday ? 0 : 1)
}
