import { expect, it } from 'vitest'
import { combineDateAndTime, getMaxInputYear, getMonthNumber, resolveDayOfMonth, toTimePeriod } from './dates'

const DAY = new Date(2024, 1, 29, 17, 45)

it.each([
  [{ hours: 12, minutes: 0, meridiem: 'AM' }, 0],
  [{ hours: 1, minutes: 5, meridiem: 'AM' }, 1],
  [{ hours: 12, minutes: 30, meridiem: 'PM' }, 12],
  [{ hours: 11, minutes: 59, meridiem: 'PM' }, 23],
] as const)('sets a day to %o and reads it again', (time, hour) => {
  const instant = combineDateAndTime(DAY, time)
  expect(instant).toEqual(new Date(2024, 1, 29, hour, time.minutes))
  expect(toTimePeriod(instant)).toEqual(time)
})

it('takes midnight where no time is given, and nothing for no date', () => {
  expect(combineDateAndTime(DAY)).toEqual(new Date(2024, 1, 29))
  expect([combineDateAndTime(undefined), toTimePeriod(undefined), getMonthNumber(undefined)]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})

it.each([
  [30, 2, 2024, 29],
  [30, 2, 2023, 28],
  [31, 12, 2024, 31],
  [0, 2, 2024, undefined],
  [3, 13, 2024, undefined],
])('makes day %d of month %d in %d a real one', (day, month, year, expected) => {
  expect(resolveDayOfMonth(day, month, year)).toBe(expected)
})

it('lets people type up to today', () => {
  expect([getMonthNumber(DAY), getMaxInputYear()]).toEqual([2, new Date().getFullYear()])
})
