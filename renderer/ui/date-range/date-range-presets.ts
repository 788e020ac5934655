import {
  type CalendarDate,
  type CalendarDateTime,
  endOfMonth,
  endOfWeek,
  startOfMonth,
  startOfWeek,
  toCalendarDateTime,
} from '@internationalized/date'
import { calendarDateTimeToDate, getEndOfCalendarDate, getToday } from '@/core/formats/dates'

/** A range in local times of its own time zone. Some of them may not exist in the time zone of this computer. */
export interface DateTimeRange {
  /** The first moment of the range. Undefined if the range has no start. */
  after?: CalendarDateTime | undefined
  /** The last moment of the range. Undefined if the range has no end. */
  before?: CalendarDateTime | undefined
}

export function isReversed({ after, before }: DateTimeRange): boolean {
  return after !== undefined && before !== undefined && after.compare(before) > 0
}

/** Converts the bounds of a range in the time zone of this computer to `Date`s. */
export function dateTimeRangeToDates({ after, before }: DateTimeRange) {
  return { after: after && calendarDateTimeToDate(after), before: before && calendarDateTimeToDate(before) }
}

/** Functions that return a range relative to the day `now`, and `areEqual`, which compares two ranges. */
export const DATE_RANGE_PRESETS = Object.freeze({
  empty: (): DateTimeRange => ({}),
  today: (now = getToday()) => spanDays(now, now),
  yesterday: (now = getToday()) => spanDays(now.subtract({ days: 1 }), now.subtract({ days: 1 })),
  last7Days: (now = getToday()) => spanDays(now.subtract({ days: 7 }), now),
  last14Days: (now = getToday()) => spanDays(now.subtract({ days: 14 }), now),
  last30Days: (now = getToday()) => spanDays(now.subtract({ days: 30 }), now),
  last60Days: (now = getToday()) => spanDays(now.subtract({ days: 60 }), now),
  last90Days: (now = getToday()) => spanDays(now.subtract({ days: 90 }), now),
  thisWeek: (now = getToday()) => spanWeek(now),
  lastWeek: (now = getToday()) => spanWeek(now.subtract({ days: 7 })),
  thisMonth: (now = getToday()) => spanMonth(now),
  lastMonth: (now = getToday()) => spanMonth(now.subtract({ months: 1 })),
  /** Compares times to the minute, so that 09:00 to 17:00 today differs from the whole day. */
  areEqual: (range: DateTimeRange | undefined, other: DateTimeRange | undefined): boolean => {
    if (!range || !other) return range === other
    return isSameMinute(range.after, other.after) && isSameMinute(range.before, other.before)
  },
})

export type DateRangePresetName = Exclude<keyof typeof DATE_RANGE_PRESETS, 'empty' | 'areEqual'>

/** Returns the first of the presets that results in this range on the day `now`. */
export function findDateRangePresetName<Preset extends DateRangePresetName>(
  range: DateTimeRange,
  presets: readonly Preset[],
  now?: CalendarDate,
): Preset | undefined {
  return presets.find(preset => DATE_RANGE_PRESETS.areEqual(range, DATE_RANGE_PRESETS[preset](now)))
}

function spanDays(first: CalendarDate, last: CalendarDate): DateTimeRange {
  return { after: toCalendarDateTime(first), before: getEndOfCalendarDate(last) }
}

function spanWeek(day: CalendarDate): DateTimeRange {
  return spanDays(startOfWeek(day, 'en-US'), endOfWeek(day, 'en-US'))
}

function spanMonth(day: CalendarDate): DateTimeRange {
  return spanDays(startOfMonth(day), endOfMonth(day))
}

function isSameMinute(time: CalendarDateTime | undefined, other: CalendarDateTime | undefined): boolean {
  return toMinute(time) === toMinute(other)
}

function toMinute(time: CalendarDateTime | undefined): string | undefined {
  return time?.set({ second: 0, millisecond: 0 }).toString()
}
