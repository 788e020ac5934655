// The texts in the fields of the date range dialog, which can be incomplete.
import {
  type CalendarDate,
  type CalendarDateTime,
  type Time,
  toCalendarDateTime,
} from '@internationalized/date'
import { getEndOfCalendarDate } from '@/core/formats/dates'
import type { DateTimeRange } from '../date-range-presets'
import {
  type DateSegments,
  parseDateFromSegments,
  parseTimeFromSegments,
  type TimeSegments,
  toDateSegments,
  toTimeSegments,
} from './segments'

export interface DateRangeBoundDraft {
  date: DateSegments
  time: TimeSegments
}

interface RangeDraft {
  after: DateRangeBoundDraft
  before: DateRangeBoundDraft
}

export function toDateRangeDraft({ after, before }: DateTimeRange): RangeDraft {
  const toBound = (bound: CalendarDateTime | undefined): DateRangeBoundDraft => ({
    date: toDateSegments(bound),
    time: toTimeSegments(bound),
  })
  return { after: toBound(after), before: toBound(before) }
}

/** Returns the range with those bounds whose fields are complete. */
export function getCompleteDateRangeBounds({ after, before }: RangeDraft, dateOnly: boolean): DateTimeRange {
  const first = parseDateFromSegments(after.date)
  return {
    after: first && toCalendarDateTime(first, dateOnly ? undefined : parseTimeFromSegments(after.time)),
    before: endOfBeforeBound(
      parseDateFromSegments(before.date),
      dateOnly ? undefined : parseTimeFromSegments(before.time),
    ),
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
  if (!time || (time.hour === 23 && time.minute === 59)) return getEndOfCalendarDate(date)
  const isMidnight = time.hour === 0 && time.minute === 0
  return isMidnight ? getEndOfCalendarDate(date.subtract({ days: 1 })) : toCalendarDateTime(date, time)
}
