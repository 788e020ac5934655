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

/** The days of the PBX's calendar. Hours that do not say when they were belong to none. */
export function groupIntoDays(segments: readonly AnswerRateSegment[], timeZone: string): Bucket[] {
  // One formatter for all: a zoned date for each hour of a year takes ten times as long.
  const calendar = new Intl.DateTimeFormat('sv', { timeZone })
  const days = new Map<string, Bucket>()
  for (const segment of segments) {
    const at = readStart(segment)
    if (!at) continue
    const day = calendar.format(at)
    days.set(day, { at, ...addAnswers(days.get(day) ?? { answered: 0, missed: 0 }, readAnswers(segment)) })
  }
  return [...days].sort(([one], [other]) => (one < other ? -1 : 1)).map(([, bucket]) => bucket)
}

export function readAnswers({ counts: { answered = 0, rejected = 0 } }: AnswerRateSegment): Answers {
  return { answered, missed: rejected }
}

/** Not a number where the service does not say it. */
export function readStart({ dateRange }: AnswerRateSegment): number {
  return Date.parse(dateRange.start ?? '')
}

export function addAnswers(one: Answers, other: Answers): Answers {
  return { answered: one.answered + other.answered, missed: one.missed + other.missed }
}
