/*
 * Tests the date calculations of the calendar without rendering it: which range results from
 * selecting a day, which months are visible, where a key moves the focus and how the days fall
 * into weeks. All dates are fixed, so the clock has no influence.
 */
import { CalendarDate, CalendarDateTime, getDayOfWeek } from '@internationalized/date'
import { expect, it } from 'vitest'
import {
  createInitialCalendarView,
  getCalendarViewWithDay,
  getDayForKeyPress,
  getRangeAfterSelection,
  listWeeks,
} from './months'

const may = (day: number) => new CalendarDateTime(2024, 5, day)

it.each([
  ['the start of an empty range', {}, 7, { after: may(7) }],
  ['the end after the start', { after: may(7) }, 9, { after: may(7), before: may(9) }],
  ['an earlier day as the start', { after: may(7) }, 5, { after: may(5), before: may(7) }],
  ['a new start if the range is complete', { after: may(7), before: may(9) }, 8, { after: may(8) }],
  ['the start before a typed end', { before: may(9) }, 8, { after: may(8), before: may(9) }],
  ['a start after a typed end, which clears the end', { before: may(9) }, 10, { after: may(10) }],
  ['the end of a reversed range', { after: may(9), before: may(7) }, 10, { after: may(9), before: may(10) }],
])('selects %s', (_case, range, day, expected) => {
  // `toEqual` ignores properties that are undefined, so an expected range without `before` also
  // matches one whose `before` was cleared.
  expect(getRangeAfterSelection(range, new CalendarDate(2024, 5, day))).toEqual(expected)
})

it('changes the visible months only as far as needed to show a day', () => {
  // The range has no start, so its end on 10 May goes into the second month and April comes first.
  const view = createInitialCalendarView({ before: may(10) }, new CalendarDate(2026, 1, 1))
  expect(view).toEqual({
    firstMonth: new CalendarDate(2024, 4, 1),
    focusableDay: new CalendarDate(2024, 5, 10),
  })
  // 30 April is already visible. 31 March makes March the first month, and 1 June makes June the
  // second, after May.
  expect(getCalendarViewWithDay(view, new CalendarDate(2024, 4, 30)).firstMonth).toEqual(view.firstMonth)
  expect(getCalendarViewWithDay(view, new CalendarDate(2024, 3, 31)).firstMonth).toEqual(
    new CalendarDate(2024, 3, 1),
  )
  expect(getCalendarViewWithDay(view, new CalendarDate(2024, 6, 1)).firstMonth).toEqual(
    new CalendarDate(2024, 5, 1),
  )
})

it('moves from the 31st to the last day of a shorter month', () => {
  // 2024 is a leap year, so 31 March minus one month is limited to 29 February.
  expect(getDayForKeyPress('PageUp', new CalendarDate(2024, 3, 31))).toEqual(new CalendarDate(2024, 2, 29))
})

it('lists each day of a month once, in the column of its weekday', () => {
  const days = listWeeks(new CalendarDate(2024, 9, 1)).flatMap(({ days }) => days)
  expect(days.map(day => day?.day).filter(Boolean)).toEqual(Array.from({ length: 30 }, (_, day) => day + 1))
  // The flattened list has seven cells per week, so the index modulo 7 is the column, with 0 for
  // Sunday.
  expect(days.every((day, index) => !day || getDayOfWeek(day, 'en-US') === index % 7)).toBe(true)
})
