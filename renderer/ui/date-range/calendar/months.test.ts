import { expect, it } from 'vitest'
import { addMonths, chooseDay, findDayForKey, listWeeks, openView, reveal } from './months'

const may = (day: number) => new Date(2024, 4, day)

it.each([
  ['first the beginning', {}, 7, { after: may(7) }],
  ['then the end', { after: may(7) }, 9, { after: may(7), before: may(9) }],
  ['the earlier day as the beginning', { after: may(7) }, 5, { after: may(5), before: may(7) }],
  ['a new beginning', { after: may(7), before: may(9) }, 8, { after: may(8) }],
  ['the beginning of a typed end', { before: may(9) }, 8, { after: may(8), before: may(9) }],
  ['a beginning behind a typed end', { before: may(9) }, 10, { after: may(10) }],
  ['the end of a reversed range', { after: may(9), before: may(7) }, 10, { after: may(9), before: may(10) }],
])('chooses %s', (_case, range, day, expected) => {
  expect(chooseDay(range, may(day))).toEqual(expected)
})

it('turns to a day no further than it must', () => {
  const view = openView({ before: may(10) }, new Date(2026, 0, 1))
  expect(view).toEqual({ firstMonth: new Date(2024, 3, 1), reached: may(10) })
  expect(reveal(view, new Date(2024, 3, 30)).firstMonth).toEqual(view.firstMonth)
  expect(reveal(view, new Date(2024, 2, 31)).firstMonth).toEqual(new Date(2024, 2, 1))
  expect(reveal(view, new Date(2024, 5, 1)).firstMonth).toEqual(may(1))
})

it('stays in the month that a key leads to, however short', () => {
  expect(findDayForKey('PageUp', new Date(2024, 2, 31))).toEqual(new Date(2024, 1, 29))
  expect(addMonths(new Date(2024, 11, 31), 2)).toEqual(new Date(2025, 1, 28))
})

it('lays out each day of a month once, under its weekday', () => {
  const days = listWeeks(new Date(2024, 8, 1)).flatMap(({ days }) => days)
  expect(days.map(day => day?.getDate()).filter(Boolean)).toEqual(
    Array.from({ length: 30 }, (_, day) => day + 1),
  )
  expect(days.every((day, index) => !day || day.getDay() === index % 7)).toBe(true)
})
