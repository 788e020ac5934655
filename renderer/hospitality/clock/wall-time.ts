// Converts times in the hotel's time zone to UTC, which the service uses.
import { parseDateTime, toCalendarDateTime, toZoned } from '@internationalized/date'

/**
 * Converts a date ("2027-03-28") and a time ("07:00") to an instant. Returns `undefined` if daylight saving time
 * skips that time, and the first instant if it occurs twice.
 */
export function convertToInstant(date: string, time: string, timeZone: string): Date | undefined {
  const wallTime = parseDateTime(`${date}T${time}`)
  const zonedTime = toZoned(wallTime, timeZone, 'earlier')
  return toCalendarDateTime(zonedTime).compare(wallTime) === 0 ? zonedTime.toDate() : undefined
}
