/*
 * Checks the day grouping, the rate, the table rows and the export rows of the answer rate report.
 * Segments are built by hand in UTC and read back by the clock of a PBX, in zones chosen for a
 * clock change or for an offset that is not a whole hour. The grouping of such zones is tested in
 * the order of real use: segment times are first cut to the period, then added up by day.
 */
import { expect, it } from 'vitest'
import type { AnswerRateCounts } from '@/core/service/reporting'
import { clampSegmentTimesToPeriod, getDailyChartPoints } from '../call-outcome-counts'
import { calculateAnswerRate, createAnswerRateTableRows, toAnswerRateCsvTable } from './calculate-answer-rate'

const DENVER = 'America/Denver'
const HOUR_MS = 60 * 60_000

const hour = (start: string, answered: number, rejected = 0): AnswerRateCounts => ({
  dateRange: { start, end: start.replace(':00:00', ':59:59') },
  counts: { answered, rejected },
})

it('assigns hours to the days of the PBX, also when the clocks change', () => {
  const days = getDailyChartPoints(
    [
      hour('2026-03-09T05:00:00Z', 4),
      hour('2026-03-08T06:00:00Z', 1),
      hour('2026-03-08T07:00:00Z', 2, 1),
      hour('2026-03-09T06:00:00Z', 8),
      { dateRange: {}, counts: { answered: 99 } },
    ],
    DENVER,
  )
  // The input is out of order, and the days still come out sorted. 05:00 UTC on 9 March is 23:00
  // on 8 March in Denver, so its 4 calls join the 2 from midnight.
  expect(days.map(({ answered, missed }) => [answered, missed])).toEqual([
    [1, 0],
    [6, 1],
    [8, 0],
  ])
})

it.each([
  // 18:15 and 18:30 UTC are midnight in these time zones.
  ['Asia/Kathmandu', '18:15'],
  ['Asia/Kolkata', '18:30'],
])('groups calls by the days of a PBX in %s, however the service aligns its hours', (timeZone, midnight) => {
  // The milliseconds are written out because `toISOString` adds them, and the start is later
  // compared as text.
  const period = { start: `2026-03-08T${midnight}:00.000Z`, end: '' }
  const start = Date.parse(period.start)
  const DAYS = 2
  period.end = new Date(start + DAYS * 24 * HOUR_MS - 1000).toISOString()
  // The service may count from the start of the range or in whole hours of UTC.
  for (const first of [start, Math.floor(start / HOUR_MS) * HOUR_MS]) {
    // Whole UTC hours begin at 18:00, before the period does, so 49 of them are needed to cover 48
    // hours.
    const count = DAYS * 24 + (first === start ? 0 : 1)
    const segments = Array.from({ length: count }, (_, index) => {
      const [from, to] = [first + index * HOUR_MS, first + (index + 1) * HOUR_MS - 1000]
      return {
        dateRange: { start: new Date(from).toISOString(), end: new Date(to).toISOString() },
        counts: {},
      }
    })
    // A call at five past midnight, on the first and on the second day.
    for (const day of [0, 1]) {
      // For 18:15 and whole UTC hours, the call at 18:20 falls into hour 0, and the one a day
      // later into hour 24.
      const calledAt = start + day * 24 * HOUR_MS + 5 * 60_000
      const hour = segments[Math.floor((calledAt - first) / HOUR_MS)]
      if (hour) hour.counts = { answered: day + 1 }
    }
    // Uncut, the 49th hour would have its middle at 18:30 UTC, which is already the third day in
    // both zones. Cut to the period's end, its middle stays in the second day.
    const cut = clampSegmentTimesToPeriod(segments, period)
    expect([cut[0]?.dateRange.start, cut.at(-1)?.dateRange.end]).toEqual([period.start, period.end])
    expect(getDailyChartPoints(cut, timeZone).map(({ answered }) => answered)).toEqual([1, 2])
  }
})

it('rounds the answer rate, and returns 0 without calls', () => {
  const rates = [
    [1, 7],
    [0, 0],
    [3, 1],
  ].map(([answered = 0, missed = 0]) => calculateAnswerRate({ answered, missed }))
  // 1 of 8 calls is 12.5 percent, which rounds up to 13.
  expect(rates).toEqual([13, 0, 75])
})

it('lists selected numbers without calls last', () => {
  const rows = createAnswerRateTableRows(
    [
      { ...hour('', 1), phoneNumber: '+12025550101' },
      { ...hour('', 2, 3), phoneNumber: '' },
    ],
    ['+12025550109', '+12025550101'],
  )
  // The totals are 5, 1 and 0. The empty number is listed under the translated text for unknown
  // callers' numbers.
  expect(rows.map(({ number }) => number)).toEqual(['Unknown', '+12025550101', '+12025550109'])
})

it('exports the hours in the time zone of the PBX', () => {
  const period = { start: '2026-03-08T06:00:00Z', end: '2026-03-08T09:59:59Z', unit: 'hour' } as const
  const { rows } = toAnswerRateCsvTable(
    [hour('2026-03-08T09:00:00Z', 3, 1), { dateRange: { start: null }, counts: {} }],
    period,
    DENVER,
  )
  // 09:00 UTC is the first hour after the clocks change, 03:00 in Denver. The segment without
  // times takes both ends of the period, and its missing counts become 0.
  expect(rows).toEqual([
    ['2026-03-08 03:00:00', '2026-03-08 03:59:59', 3, 1, 4, 75],
    ['2026-03-07 23:00:00', '2026-03-08 03:59:59', 0, 0, 0, 0],
  ])
})
