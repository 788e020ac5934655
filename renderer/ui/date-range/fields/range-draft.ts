// The texts in the fields of the dialog, which can be incomplete.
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

/** Returns the range with those bounds whose fields are complete. */
export function readRange({ after, before }: RangeDraft, dateOnly: boolean): DateTimeRange {
  const first = readDate(after.date)
  return {
    after: first && toCalendarDateTime(first, dateOnly ? undefined : readTime(after.time)),
    before: endOfBeforeBound(readDate(before.date), dateOnly ? undefined : readTime(before.time)),
  }
}

/**
 * Returns the last moment of a range with a typed end. Without a time that is the end of the day, and for midnight the
 * end of the previous day. 11:59 PM is the end of the day too, because the fields show it that way.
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
