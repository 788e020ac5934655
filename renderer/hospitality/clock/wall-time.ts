// Guests are woken by the clocks of the hotel, the service counts in UTC.
import { parseDateTime, toCalendarDateTime, toZoned } from '@internationalized/date'

/** Of a date (2027-03-28) and a time (07:00). Nothing when the clocks skip that time; the first of two equal ones. */
export function findInstant(date: string, time: string, timeZone: string): Date | undefined {
  const asked = parseDateTime(`${date}T${time}`)
  const found = toZoned(asked, timeZone, 'earlier')
  return toCalendarDateTime(found).compare(asked) === 0 ? found.toDate() : undefined
}
