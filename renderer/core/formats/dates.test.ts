/*
 * Converts a leap day with all its time fields there and back. February is month 1 in `Date` but 2
 * in `CalendarDateTime`.
 */
import { CalendarDateTime } from '@internationalized/date'
import { expect, it } from 'vitest'
import { calendarDateTimeToDate, toLocalCalendarDateTime } from './dates'

it('converts an instant to local time and back', () => {
  const instant = new Date(2024, 1, 29, 17, 45, 10, 20)
  expect(toLocalCalendarDateTime(instant)).toEqual(new CalendarDateTime(2024, 2, 29, 17, 45, 10, 20))
  expect(calendarDateTimeToDate(toLocalCalendarDateTime(instant))).toEqual(instant)
})
