/*
 * Checks which days the named ranges cover and how a range is matched to a name. The day `NOW` is
 * passed to the presets, so the results don't depend on the clock.
 */
import { CalendarDate, CalendarDateTime } from '@internationalized/date'
import { expect, it } from 'vitest'
import { DATE_RANGE_PRESETS, type DateRangePresetName, findDateRangePresetName } from './date-range-presets'

// A Wednesday
const NOW = new CalendarDate(2024, 5, 8)

// Each row has the first and the last day as month and day. 'last7Days' goes back seven days from
// 8 May and includes both ends, 1 and 8 May.
it.each<[DateRangePresetName, [number, number], [number, number]]>([
  ['today', [5, 8], [5, 8]],
  ['yesterday', [5, 7], [5, 7]],
  ['last7Days', [5, 1], [5, 8]],
  ['last14Days', [4, 24], [5, 8]],
  ['last30Days', [4, 8], [5, 8]],
  ['last60Days', [3, 9], [5, 8]],
  ['last90Days', [2, 8], [5, 8]],
  ['thisWeek', [5, 5], [5, 11]],
  ['lastWeek', [4, 28], [5, 4]],
  ['thisMonth', [5, 1], [5, 31]],
  ['lastMonth', [4, 1], [4, 30]],
])('%s covers whole days', (preset, [firstMonth, firstDay], [lastMonth, lastDay]) => {
  expect(DATE_RANGE_PRESETS[preset](NOW)).toEqual({
    after: new CalendarDateTime(2024, firstMonth, firstDay),
    before: new CalendarDateTime(2024, lastMonth, lastDay, 23, 59, 59, 999),
  })
})

it('finds the previous month on the 31st too', () => {
  // 31 March minus one month is limited to 29 February, whose month starts on 1 February.
  expect(DATE_RANGE_PRESETS.lastMonth(new CalendarDate(2024, 3, 31)).after).toEqual(
    new CalendarDateTime(2024, 2, 1),
  )
})

it.each([
  ['that ends at 23:59', [0, 0], [23, 59], 'today'],
  ['of a few hours', [9, 0], [17, 0], undefined],
  ['that starts at 00:01', [0, 1], [23, 59], undefined],
] as const)('finds the preset, if any, that matches a range %s', (_case, from, to, preset) => {
  const range = {
    after: new CalendarDateTime(2024, 5, 8, ...from),
    before: new CalendarDateTime(2024, 5, 8, ...to),
  }
  // 'last7Days' is tried first and fails on its start. 'today' ends at 23:59:59.999 but matches
  // 23:59, since seconds are dropped.
  expect(findDateRangePresetName(range, ['last7Days', 'today'], NOW)).toBe(preset)
})

it('distinguishes a missing range, an empty range and a range without an end', () => {
  const { areEqual, empty, today } = DATE_RANGE_PRESETS
  const from = { after: today(NOW).after }
  // A missing range equals only another missing one, not a range without bounds.
  expect([areEqual(empty(), {}), areEqual(from, today(NOW)), areEqual(undefined, empty())]).toEqual([
    true,
    false,
    false,
  ])
})
