import { CalendarDateTime } from '@internationalized/date'
import { expect, it } from 'vitest'
import {
  DATE_TIME_SEGMENT_RULES,
  normalizeSegmentInput,
  padSegmentOnBlur,
  parseDateFromSegments,
  parseTimeFromSegments,
  toDateSegments,
  toTimeSegments,
} from './segments'

const THIS_YEAR = String(new Date().getFullYear())

it.each<[keyof typeof DATE_TIME_SEGMENT_RULES, Record<string, string | undefined>]>([
  ['month', { 1: '1', 2: '02', 13: '12', '00': '01', 123: undefined, x: undefined, '': '' }],
  ['day', { 3: '3', 4: '04', 32: '31' }],
  ['year', { 2: '2', 199: '199', 1999: '2000', 9999: THIS_YEAR }],
  ['hours', { 1: '1', 2: '02', '00': '01', 13: '12' }],
  ['minutes', { 5: '5', 6: '06', '00': '00', 75: '59' }],
])('completes and limits the typed %s', (name, texts) => {
  const results = Object.keys(texts).map(text => [
    text,
    normalizeSegmentInput(DATE_TIME_SEGMENT_RULES[name], text),
  ])
  expect(Object.fromEntries(results)).toEqual(texts)
})

it('completes a single digit on blur, but not a year', () => {
  expect(padSegmentOnBlur(DATE_TIME_SEGMENT_RULES.month, '1')).toBe('01')
  expect(padSegmentOnBlur(DATE_TIME_SEGMENT_RULES.month, '')).toBe('')
  expect(padSegmentOnBlur(DATE_TIME_SEGMENT_RULES.year, '26')).toBe('26')
})

it.each([
  ['12', '00', 'AM', 0],
  ['01', '05', 'AM', 1],
  ['12', '30', 'PM', 12],
  ['11', '59', 'PM', 23],
] as const)('converts the time %s:%s %s to a `Time` and back', (hours, minutes, meridiem, hour) => {
  const segments = { hours, minutes, meridiem }
  expect(parseTimeFromSegments(segments)).toMatchObject({ hour, minute: Number(minutes) })
  expect(toTimeSegments(new CalendarDateTime(2024, 5, 8, hour, Number(minutes)))).toEqual(segments)
})

it.each([
  ['2024', '02', '29'],
  ['2023', '02', '28'],
  ['2024', '11', '30'],
])('changes the 31st in %s-%s to the last day of that month', (year, month, day) => {
  expect(toDateSegments(parseDateFromSegments({ year, month, day: '31' }))).toEqual({ year, month, day })
})
