/*
 * Checks how calls are counted by day, how the rate is rounded, how numbers are ordered and which
 * rows are exported. The segments have fixed UTC times around 8 March 2026, when Denver goes from
 * 7 to 6 hours behind UTC, so a wrong offset changes the results.
 */
import { expect, it } from 'vitest'
import type { AnswerRateSegment } from '@/core/service/reporting'
import { groupIntoDays } from '../answer-days'
import { listNumbers, toAnswerRate, toAnswerTable } from './answers'

const DENVER = 'America/Denver'

/**
 * The end is the last second of the hour: 05:00:00 becomes 05:59:59. An empty start gives an empty
 * end.
 */
const hour = (start: string, answered: number, rejected = 0): AnswerRateSegment => ({
  dateRange: { start, end: start.replace(':00:00', ':59:59') },
  counts: { answered, rejected },
})

it('counts an hour to the day that it is at the PBX, also where the clocks change', () => {
  const days = groupIntoDays(
    [
      hour('2026-03-09T05:00:00Z', 4),
      hour('2026-03-08T06:00:00Z', 1),
      hour('2026-03-08T07:00:00Z', 2, 1),
      hour('2026-03-09T06:00:00Z', 8),
      { dateRange: {}, counts: { answered: 99 } },
    ],
    DENVER,
  )
  // Midnight in Denver is 07:00 UTC on 8 March and 06:00 UTC on 9 March. The middle day gets 2 + 4
  // answered calls, and the 99 without a start count nowhere.
  expect(days.map(({ answered, missed }) => [answered, missed])).toEqual([
    [1, 0],
    [6, 1],
    [8, 0],
  ])
})

it('rounds halves up, and has a rate without any call', () => {
  const rates = [
    [1, 7],
    [0, 0],
    [3, 1],
  ].map(([answered = 0, missed = 0]) => toAnswerRate({ answered, missed }))
  expect(rates).toEqual([13, 0, 75])
})

it('lists a chosen number without calls after those that had some', () => {
  const rows = listNumbers(
    [
      { ...hour('', 1), phoneNumber: '+12025550101' },
      { ...hour('', 2, 3), phoneNumber: '' },
    ],
    ['+12025550109', '+12025550101'],
  )
  expect(rows.map(({ number }) => number)).toEqual(['Unknown', '+12025550101', '+12025550109'])
})

it('writes the hours of the file by the clock of the PBX', () => {
  const period = { start: '2026-03-08T06:00:00Z', end: '2026-03-08T09:59:59Z', unit: 'hour' } as const
  const { rows } = toAnswerTable(
    [hour('2026-03-08T09:00:00Z', 3, 1), { dateRange: { start: null }, counts: {} }],
    period,
    DENVER,
  )
  // The second segment has no times, so its row spans the whole period.
  expect(rows).toEqual([
    ['2026-03-08 03:00:00', '2026-03-08 03:59:59', 3, 1, 4, 75],
    ['2026-03-07 23:00:00', '2026-03-08 03:59:59', 0, 0, 0, 0],
  ])
})
