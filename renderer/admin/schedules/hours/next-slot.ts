import { MINUTES_IN_DAY } from '../events/times'
import { QUARTER } from './weekdays'

const NINE_AM = 9 * 60
const FIVE_PM = 17 * 60
const HOUR = 60

/** Suggests hours for a day: nine to five if it has none, or else another hour after a break, unless it is full. */
export function findNextWeeklySlot(
  slots: readonly { end: number }[],
): { start: number; end: number } | undefined {
  if (slots.length === 0) return { start: NINE_AM, end: FIVE_PM }
  const latest = Math.max(...slots.map(({ end }) => end))
  const afterBreak = Math.ceil((latest + HOUR) / QUARTER) * QUARTER
  const start = afterBreak >= MINUTES_IN_DAY ? latest + QUARTER : afterBreak
  return start >= MINUTES_IN_DAY ? undefined : { start, end: Math.min(start + HOUR, MINUTES_IN_DAY) }
}
