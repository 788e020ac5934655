import { addDays, endOfDay, startOfDay } from '@/core/formats/dates'

export interface DateTimeRange {
  /** The first moment included; without one the range has no beginning. */
  after?: Date | undefined
  /** The last moment included; without one the range has no end. */
  before?: Date | undefined
}

export function isReversed({ after, before }: DateTimeRange): boolean {
  return after !== undefined && before !== undefined && after > before
}

/** Each builds the range as it is at `now`, which may be the present of another time zone, written as a local date. */
export const DATE_RANGE_PRESETS = Object.freeze({
  empty: (): DateTimeRange => ({}),
  today: (now = new Date()) => spanDays(now, now),
  yesterday: (now = new Date()) => spanDays(addDays(now, -1), addDays(now, -1)),
  last7Days: (now = new Date()) => spanDays(addDays(now, -7), now),
  last14Days: (now = new Date()) => spanDays(addDays(now, -14), now),
  last30Days: (now = new Date()) => spanDays(addDays(now, -30), now),
  last60Days: (now = new Date()) => spanDays(addDays(now, -60), now),
  last90Days: (now = new Date()) => spanDays(addDays(now, -90), now),
  thisWeek: (now = new Date()) => spanWeek(now),
  lastWeek: (now = new Date()) => spanWeek(addDays(now, -7)),
  thisMonth: (now = new Date()) => spanMonth(now, 0),
  lastMonth: (now = new Date()) => spanMonth(now, -1),
  /** To the minute: a range from 09:00 to 17:00 today is another than today. */
  areEqual: (range: DateTimeRange | undefined, other: DateTimeRange | undefined): boolean => {
    if (!range || !other) return range === other
    return isSameMinute(range.after, other.after) && isSameMinute(range.before, other.before)
  },
})

export type DateRangePreset = Exclude<keyof typeof DATE_RANGE_PRESETS, 'empty' | 'areEqual'>

/** The first of the presets that gives this range at `now`. */
export function findPreset<Preset extends DateRangePreset>(
  range: DateTimeRange,
  presets: readonly Preset[],
  now?: Date,
): Preset | undefined {
  return presets.find(preset => DATE_RANGE_PRESETS.areEqual(range, DATE_RANGE_PRESETS[preset](now)))
}

function spanDays(first: Date, last: Date): DateTimeRange {
  return { after: startOfDay(first), before: endOfDay(last) }
}

function spanWeek(day: Date): DateTimeRange {
  const sunday = addDays(day, -day.getDay())
  return spanDays(sunday, addDays(sunday, 6))
}

function spanMonth(now: Date, offset: number): DateTimeRange {
  const month = now.getMonth() + offset
  return spanDays(new Date(now.getFullYear(), month, 1), new Date(now.getFullYear(), month + 1, 0))
}

function isSameMinute(instant: Date | undefined, other: Date | undefined): boolean {
  return toMinutes(instant) === toMinutes(other)
}

function toMinutes(instant: Date | undefined): number | undefined {
  return instant && Math.floor(instant.getTime() / 60_000)
}
