// Groups the hourly counts of the answer rate report by the days of the PBX. `npm run bench` measures its speed.
import type { AnswerRateCounts } from '@/core/service/reporting'

export interface CallOutcomeCounts {
  answered: number
  missed: number
}

/** The calls behind one pair of bars in the chart. */
export interface CallOutcomeChartPoint extends CallOutcomeCounts {
  /** A timestamp within the hour or day. */
  at: number
}

const HOUR_MS = 60 * 60_000

/**
 * Moves the start of the first hour and the end of the last hour into the period. The service may count in whole hours
 * of UTC. Where the time zone of the PBX is off by 30 or 45 minutes, its own hours start at another minute.
 */
export function clampSegmentTimesToPeriod(
  segments: readonly AnswerRateCounts[],
  { start, end }: { start: string; end: string },
): AnswerRateCounts[] {
  const [first, last] = [Date.parse(start), Date.parse(end)]
  return segments.map(segment => {
    const { dateRange } = segment
    const isEarly = getSegmentStartMs(segment) < first
    const isLate = Date.parse(dateRange.end ?? '') > last
    if (!isEarly && !isLate) return segment
    return { ...segment, dateRange: { ...dateRange, ...(isEarly && { start }), ...(isLate && { end }) } }
  })
}

/**
 * Adds up the hours of each calendar day of the PBX. The middle of an hour decides its day. Hours without a start are
 * left out.
 */
export function getDailyChartPoints(
  segments: readonly AnswerRateCounts[],
  timeZone: string,
): CallOutcomeChartPoint[] {
  // Reusing one formatter is ten times as fast as creating a zoned date for each hour of a year.
  const calendar = new Intl.DateTimeFormat('sv', { timeZone })
  const days = new Map<string, CallOutcomeChartPoint>()
  for (const segment of segments) {
    const at = getSegmentMiddle(segment)
    if (!at) continue
    const day = calendar.format(at)
    days.set(day, {
      at,
      ...addCallOutcomeCounts(days.get(day) ?? { answered: 0, missed: 0 }, getSegmentOutcomeCounts(segment)),
    })
  }
  return [...days].sort(([one], [other]) => (one < other ? -1 : 1)).map(([, bucket]) => bucket)
}

export function getSegmentOutcomeCounts({
  counts: { answered = 0, rejected = 0 },
}: AnswerRateCounts): CallOutcomeCounts {
  return { answered, missed: rejected }
}

function getSegmentMiddle(segment: AnswerRateCounts): number {
  const start = getSegmentStartMs(segment)
  // The end is the last second of the hour.
  const end = Date.parse(segment.dateRange.end ?? '') + 1000 || start + HOUR_MS
  return (start + end) / 2
}

/** Returns `NaN` if the service sent no start. */
export function getSegmentStartMs({ dateRange }: AnswerRateCounts): number {
  return Date.parse(dateRange.start ?? '')
}

export function addCallOutcomeCounts(left: CallOutcomeCounts, right: CallOutcomeCounts): CallOutcomeCounts {
  return { answered: left.answered + right.answered, missed: left.missed + right.missed }
}
