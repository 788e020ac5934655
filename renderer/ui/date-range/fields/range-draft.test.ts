import { CalendarDate, CalendarDateTime, Time } from '@internationalized/date'
import { expect, it } from 'vitest'
import { endOfBeforeBound, readRange, toRangeDraft } from './range-draft'

const MAY_10 = new CalendarDate(2024, 5, 10)
const at = (day: number, hours: number, minutes: number, rest = 0) =>
  new CalendarDateTime(2024, 5, day, hours, minutes, rest && 59, rest)

it.each([
  ['without a time, at the end of its day', undefined, at(10, 23, 59, 999)],
  ['at midnight, at the end of the day before', new Time(0, 0), at(9, 23, 59, 999)],
  ['a minute later, there', new Time(0, 1), at(10, 0, 1)],
  ['in the last minute, at the end of its day', new Time(23, 59), at(10, 23, 59, 999)],
] as const)('ends a range %s', (_case, time, expected) => {
  expect(endOfBeforeBound(MAY_10, time)).toEqual(expected)
})

it('gives a range back as it was, and whole days where only days count', () => {
  const range = { after: at(9, 9, 30), before: at(10, 23, 59, 999) }
  expect(readRange(toRangeDraft(range), false)).toEqual(range)
  expect(readRange(toRangeDraft(range), true)).toEqual({ ...range, after: at(9, 0, 0) })
  expect(readRange(toRangeDraft({}), true)).toEqual({})
})
