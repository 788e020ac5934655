/*
 * Checks how typed dates and times become the bounds of a range, above all which moment a typed
 * end stands for.
 */
import { CalendarDate, CalendarDateTime, Time } from '@internationalized/date'
import { expect, it } from 'vitest'
import { endOfBeforeBound, getCompleteDateRangeBounds, toDateRangeDraft } from './range-draft'

const MAY_10 = new CalendarDate(2024, 5, 10)
/**
 * `rest` is the milliseconds, and unless it is 0 the seconds become 59: 999 gives 23:59:59.999.
 */
const at = (day: number, hours: number, minutes: number, rest = 0) =>
  new CalendarDateTime(2024, 5, day, hours, minutes, rest && 59, rest)

it.each([
  ['without a time to the end of its day', undefined, at(10, 23, 59, 999)],
  ['at midnight to the end of the previous day', new Time(0, 0), at(9, 23, 59, 999)],
  ['at 00:01 to that time', new Time(0, 1), at(10, 0, 1)],
  ['at 23:59 to the end of its day', new Time(23, 59), at(10, 23, 59, 999)],
] as const)('sets the end of a range %s', (_case, time, expected) => {
  expect(endOfBeforeBound(MAY_10, time)).toEqual(expected)
})

it('converts a range to a draft and back, and to whole days if only dates are used', () => {
  const range = { after: at(9, 9, 30), before: at(10, 23, 59, 999) }
  expect(getCompleteDateRangeBounds(toDateRangeDraft(range), false)).toEqual(range)
  // With dates only, the start at 09:30 moves back to midnight, and the end is already the end of
  // its day.
  expect(getCompleteDateRangeBounds(toDateRangeDraft(range), true)).toEqual({ ...range, after: at(9, 0, 0) })
  expect(getCompleteDateRangeBounds(toDateRangeDraft({}), true)).toEqual({})
})
