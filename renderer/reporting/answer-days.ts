// The hours of an answer rate, counted by the days of the PBX. `npm run bench` holds it to its time.
import type { AnswerRateSegment } from '@/core/service/reporting'

export interface Answers {
  answered: number
  missed: number
}

/** What one pair of bars stands for. */
export interface Bucket extends Answers {
  /** A moment within it. */
  at: number
}

const HOUR_MS = 60 * 60_000

/**
 * Cuts the first and the last hour to the period. The service may count in whole hours of UTC, which begin within an
 * hour of the PBX where its time zone is off by 30 or 45 minutes.
 */
export function cutToPeriod(
  segments: readonly AnswerRateSegment[],
  { start, end }: { start: string; end: string },
): AnswerRateSegment[] {
  const [first, last] = [Date.parse(start), Date.parse(end)]
  return segments.map(segment => {
    const { dateRange } = segment
    const isEarly = readStart(segment) < first
    const isLate = Date.parse(dateRange.end ?? '') > last
    if (!isEarly && !isLate) return segment
    return { ...segment, dateRange: { ...dateRange, ...(isEarly && { start }), ...(isLate && { end }) } }
  })
}

/** Groups hours by the days of the PBX's calendar. The middle of an hour decides; hours without a start are left out. */
export function groupIntoDays(segments: readonly AnswerRateSegment[], timeZone: string): Bucket[] {
  // One formatter for all: a zoned date for each hour of a year takes ten times as long.
  const calendar = new Intl.DateTimeFormat('sv', { timeZone })
  const days = new Map<string, Bucket>()
  for (const segment of segments) {
    const at = readMiddle(segment)
    if (!at) continue
    const day = calendar.format(at)
    days.set(day, { at, ...addAnswers(days.get(day) ?? { answered: 0, missed: 0 }, readAnswers(segment)) })
  }
  return [...days].sort(([one], [other]) => (one < other ? -1 : 1)).map(([, bucket]) => bucket)
}

export function readAnswers({ counts: { answered = 0, rejected = 0 } }: AnswerRateSegment): Answers {
  return { answered, missed: rejected }
}

function readMiddle(segment: AnswerRateSegment): number {
  const start = readStart(segment)
  // The end is the last second of the hour.
  const end = Date.parse(segment.dateRange.end ?? '') + 1000 || start + HOUR_MS
  return (start + end) / 2
}

/** Not a number where the service does not say it. */
export function readStart({ dateRange }: AnswerRateSegment): number {
  return Date.parse(dateRange.start ?? '')
}

export function addAnswers(one: Answers, other: Answers): Answers {
  return { answered: one.answered + other.answered, missed: one.missed + other.missed }
}
