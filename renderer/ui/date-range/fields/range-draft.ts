// A range as it stands in the fields of the dialog, half typed or whole.
import { combineDateAndTime, endOfDay, startOfDay, type TimePeriod, toTimePeriod } from '@/core/formats/dates'
import type { DateTimeRange } from '../date-range-presets'
import {
  type DateSegments,
  readDate,
  readTime,
  type TimeSegments,
  toDateSegments,
  toTimeSegments,
} from './segments'

export interface BoundDraft {
  date: DateSegments
  time: TimeSegments
}

interface RangeDraft {
  after: BoundDraft
  before: BoundDraft
}

export function toRangeDraft({ after, before }: DateTimeRange): RangeDraft {
  const toBound = (instant: Date | undefined): BoundDraft => ({
    date: toDateSegments(instant),
    time: toTimeSegments(toTimePeriod(instant)),
  })
  return { after: toBound(after), before: toBound(before) }
}

/** The bounds that are whole. */
export function readRange({ after, before }: RangeDraft, dateOnly: boolean): DateTimeRange {
  return {
    after: combineDateAndTime(readDate(after.date), dateOnly ? undefined : readTime(after.time)),
    before: endOfBeforeBound(readDate(before.date), dateOnly ? undefined : readTime(before.time)),
  }
}

/**
 * The last moment before the end that somebody typed: a day alone counts whole, its midnight ends the day before.
 * 11:59 PM is how the fields show the end of a day, and means it.
 */
export function endOfBeforeBound(date: Date | undefined, time: TimePeriod | undefined): Date | undefined {
  if (!date) return undefined
  const instant = combineDateAndTime(date, time)
  if (!time || (instant.getHours() === 23 && instant.getMinutes() === 59)) return endOfDay(date)
  return instant.getTime() === startOfDay(date).getTime() ? new Date(instant.getTime() - 1) : instant
}
