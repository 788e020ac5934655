import { CalendarDateTime } from '@internationalized/date'
import { expect, it } from 'vitest'
import { type ReportPeriod, toReportPeriod } from './period'

const CHICAGO = 'America/Chicago'

/** Returns a time on 4 May unless another day is given. */
const at = (hours: number, minutes = 0, day = 4, month = 5) =>
  new CalendarDateTime(2026, month, day, hours, minutes)
const endOf = (day: number, month = 5) => new CalendarDateTime(2026, month, day, 23, 59, 59, 999)

it.each<[string, CalendarDateTime, CalendarDateTime, string, string]>([
  [
    'that is widened to whole hours',
    at(9, 30),
    at(17, 10),
    '2026-05-04T14:00:00.000Z',
    '2026-05-04T22:59:59.000Z',
  ],
  ['that ends at a whole hour', at(9), at(17), '2026-05-04T14:00:00.000Z', '2026-05-04T21:59:59.000Z'],
  ['of a whole day', at(0), endOf(4), '2026-05-04T05:00:00.000Z', '2026-05-05T04:59:59.000Z'],
  [
    'of the 23 hours of the day on which the clocks go forward',
    at(0, 0, 8, 3),
    endOf(8, 3),
    '2026-03-08T06:00:00.000Z',
    '2026-03-09T04:59:59.000Z',
  ],
  [
    'of the 25 hours of the day on which they go back',
    at(0, 0, 1, 11),
    endOf(1, 11),
    '2026-11-01T05:00:00.000Z',
    '2026-11-02T05:59:59.000Z',
  ],
])('converts a range %s from the time zone of the PBX', (_case, after, before, start, end) => {
  expect(toReportPeriod({ after, before }, CHICAGO)).toMatchObject({ start, end })
})

it.each<[string, CalendarDateTime | undefined, CalendarDateTime | undefined, unknown]>([
  ['nothing', undefined, undefined, 'missing'],
  ['no end', at(9), undefined, 'invalid'],
  ['an end before its start', at(9), at(7), 'invalid'],
  ['366 days', at(0, 0, 1, 1), new CalendarDateTime(2027, 1, 2), 'day'],
  ['a millisecond more', at(0, 0, 1, 1), new CalendarDateTime(2027, 1, 2, 0, 0, 0, 1), 'tooLarge'],
  ['3 days and 23 hours', at(0, 0, 1), at(23, 0, 4), 'hour'],
  ['4 days', at(0, 0, 1), at(0, 0, 5), 'day'],
])('classifies a range of %s', (_case, after, before, expected) => {
  const period = toReportPeriod({ after, before }, CHICAGO)
  expect(typeof period === 'string' ? period : (period satisfies ReportPeriod).unit).toBe(expected)
})
