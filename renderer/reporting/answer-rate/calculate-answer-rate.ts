// Sums, lists and exports the hourly counts of the answer rate report.
import type { AnswerRateCounts } from '@/core/service/reporting'
import { appI18n } from '@/core/texts/app-i18n'
import {
  addCallOutcomeCounts,
  type CallOutcomeChartPoint,
  type CallOutcomeCounts,
  getSegmentOutcomeCounts,
  getSegmentStartMs,
} from '../call-outcome-counts'
import type { CsvTable } from '../export/csv-file'
import type { ReportPeriod } from '../report/period'

/**
 * `number` is the text to display: a phone number, or the translated word for an unknown one.
 */
interface PhoneNumberOutcomes extends CallOutcomeCounts {
  number: string
}

/**
 * The zero counts that `reduce` starts from are the result for an empty list. Without them,
 * `reduce` would throw there.
 */
export function sumCallOutcomeCounts(segments: readonly AnswerRateCounts[]): CallOutcomeCounts {
  return segments.map(getSegmentOutcomeCounts).reduce(addCallOutcomeCounts, { answered: 0, missed: 0 })
}

/** Returns whole percent, and 0 without calls. */
export function calculateAnswerRate({ answered, missed }: CallOutcomeCounts): number {
  const total = answered + missed
  // A total of 0 is returned as it is, since 0 / 0 would give `NaN`. Rounding can hide a few
  // missed calls: 299 of 300 answered gives 100.
  return total && Math.round((answered / total) * 100)
}

/**
 * Keeps one point per segment and merges none. A segment without a start is placed at the start of
 * the period, whereas `getDailyChartPoints` leaves it out.
 */
export function getHourlyChartPoints(
  segments: readonly AnswerRateCounts[],
  periodStart: string,
): CallOutcomeChartPoint[] {
  // `map` creates a new array, so sorting in place does not reorder the caller's segments.
  return segments
    .map(segment => ({
      at: getSegmentStartMs(segment) || Date.parse(periodStart),
      ...getSegmentOutcomeCounts(segment),
    }))
    .sort((one, other) => one.at - other.at)
}

/** Creates a row for each number, the one with the most calls first. Includes selected numbers without calls. */
export function createAnswerRateTableRows(
  segments: readonly AnswerRateCounts[],
  selectedNumbers: readonly string[],
): PhoneNumberOutcomes[] {
  // A number counts as present as soon as it has a segment, even one whose counts are 0. This
  // prevents a second row for it.
  const numbersWithCalls = new Set(segments.map(({ phoneNumber }) => phoneNumber))
  const numbersWithoutCalls = selectedNumbers.filter(number => !numbersWithCalls.has(number))
  // Rows with equal totals keep their order here, because the sort is stable: segments come first,
  // then the selected numbers without calls in the order of selection.
  return [
    ...segments.map(segment => ({
      number: segment.phoneNumber || appI18n.t('inboundAnswerRate.table.unknown'),
      ...getSegmentOutcomeCounts(segment),
    })),
    ...numbersWithoutCalls.map(number => ({ number, answered: 0, missed: 0 })),
  ].sort((one, other) => other.answered + other.missed - one.answered - one.missed)
}

/**
 * Rows keep the order of the segments. The counts stay numbers, so that `formatCell` writes them
 * without thousands separators.
 */
export function toAnswerRateCsvTable(
  segments: readonly AnswerRateCounts[],
  period: ReportPeriod,
  timeZone: string,
): CsvTable {
  const { t } = appI18n
  // Formats times as 2026-03-01 09:00:00.
  const dateFormat = new Intl.DateTimeFormat('sv', { timeZone, dateStyle: 'short', timeStyle: 'medium' })
  // The instant must be a date that can be parsed, as `format` throws a `RangeError` on `NaN`.
  const formatTime = (instant: string) => dateFormat.format(Date.parse(instant))
  return {
    name: 'inbound_answer_rate',
    headers: [
      t('dashboards.csvExport.headers.inboundAnswerRate.startDateTime'),
      t('dashboards.csvExport.headers.inboundAnswerRate.endDateTime'),
      t('dashboards.csvExport.headers.inboundAnswerRate.answeredCalls'),
      t('dashboards.csvExport.headers.inboundAnswerRate.missedCalls'),
      t('dashboards.csvExport.headers.inboundAnswerRate.totalCalls'),
      t('dashboards.csvExport.headers.inboundAnswerRate.answerRatePercent'),
    ],
    rows: segments.map(segment => {
      // `||` also replaces `null` and empty text, so a segment without times gets the range of the
      // period.
      const start = formatTime(segment.dateRange.start || period.start)
      const end = formatTime(segment.dateRange.end || period.end)
      const outcomes = getSegmentOutcomeCounts(segment)
      const { answered, missed } = outcomes
      // The order of the cells must match `headers`.
      return [start, end, answered, missed, answered + missed, calculateAnswerRate(outcomes)]
    }),
  }
}
