import { CalendarDate, CalendarDateTime, getDayOfWeek } from '@internationalized/date'
import { expect, it } from 'vitest'
import { chooseDay, findDayForKey, listWeeks, openView, reveal } from './months'

const may = (day: number) => new CalendarDateTime(2024, 5, day)

it.each([
  ['first the beginning', {}, 7, { after: may(7) }],
  ['then the end', { after: may(7) }, 9, { after: may(7), before: may(9) }],
  ['the earlier day as the beginning', { after: may(7) }, 5, { after: may(5), before: may(7) }],
  ['a new beginning', { after: may(7), before: may(9) }, 8, { after: may(8) }],
  ['the beginning of a typed end', { before: may(9) }, 8, { after: may(8), before: may(9) }],
  ['a beginning behind a typed end', { before: may(9) }, 10, { after: may(10) }],
  ['the end of a reversed range', { after: may(9), before: may(7) }, 10, { after: may(9), before: may(10) }],
])('chooses %s', (_case, range, day, expected) => {
  expect(chooseDay(range, new CalendarDate(2024, 5, day))).toEqual(expected)
})

it('turns to a day no further than it must', () => {
  const view = openView({ before: may(10) }, new CalendarDate(2026, 1, 1))
  expect(view).toEqual({ firstMonth: new CalendarDate(2024, 4, 1), reached: new CalendarDate(2024, 5, 10) })
  expect(reveal(view, new CalendarDate(2024, 4, 30)).firstMonth).toEqual(view.firstMonth)
  expect(reveal(view, new CalendarDate(2024, 3, 31)).firstMonth).toEqual(new CalendarDate(2024, 3, 1))
  expect(reveal(view, new CalendarDate(2024, 6, 1)).firstMonth).toEqual(new CalendarDate(2024, 5, 1))
})

it('stays in the month that a key leads to, however short', () => {
  expect(findDayForKey('PageUp', new CalendarDate(2024, 3, 31))).toEqual(new CalendarDate(2024, 2, 29))
})

it('lays out each day of a month once, under its weekday', () => {
  const days = listWeeks(new CalendarDate(2024, 9, 1)).flatMap(({ days }) => days)
  expect(days.map(day => day?.day).filter(Boolean)).toEqual(Array.from({ length: 30 }, (_, day) => day + 1))
  expect(days.every((day, index) => !day || getDayOfWeek(day, 'en-US') === index % 7)).toBe(true)
})
