// A range as it stands in the fields of the dialog, half typed or whole.
import {
  type CalendarDate,
  type CalendarDateTime,
  type Time,
  toCalendarDateTime,
} from '@internationalized/date'
import { endOfDay } from '@/core/formats/dates'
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
  const toBound = (bound: CalendarDateTime | undefined): BoundDraft => ({
    date: toDateSegments(bound),
    time: toTimeSegments(bound),
  })
  return { after: toBound(after), before: toBound(before) }
}

/** The bounds that are whole. */
export function readRange({ after, before }: RangeDraft, dateOnly: boolean): DateTimeRange {
  const first = readDate(after.date)
  return {
    after: first && toCalendarDateTime(first, dateOnly ? undefined : readTime(after.time)),
    before: endOfBeforeBound(readDate(before.date), dateOnly ? undefined : readTime(before.time)),
  }
}

/**
 * The last moment before the end that somebody typed: a day alone counts whole, its midnight ends the day before.
 * 11:59 PM is how the fields show the end of a day, and means it.
 */
export function endOfBeforeBound(
  date: CalendarDate | undefined,
  time: Time | undefined,
): CalendarDateTime | undefined {
  if (!date) return undefined
  if (!time || (time.hour === 23 && time.minute === 59)) return endOfDay(date)
  const isMidnight = time.hour === 0 && time.minute === 0
  return isMidnight ? endOfDay(date.subtract({ days: 1 })) : toCalendarDateTime(date, time)
}
