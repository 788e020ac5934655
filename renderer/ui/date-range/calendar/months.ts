import {
  type CalendarDate,
  endOfWeek,
  startOfMonth,
  startOfWeek,
  toCalendarDate,
  toCalendarDateTime,
} from '@internationalized/date'
import { type DateTimeRange, isReversed } from '../date-range-presets'

const WEEKS = [0, 1, 2, 3, 4, 5]
const WEEKDAYS = [0, 1, 2, 3, 4, 5, 6]

/** The locale of the calendar, in which weeks start on Sunday. */
export const CALENDAR_LOCALE = 'en-US'

/**
 * Returns the days of a month by week, starting on Sunday. There are always six weeks, some of them empty, so that the
 * calendar keeps its height.
 */
export function listWeeks(month: CalendarDate): { week: number; days: (CalendarDate | undefined)[] }[] {
  const first = startOfWeek(startOfMonth(month), CALENDAR_LOCALE)
  return WEEKS.map(week => ({
    week,
    days: WEEKDAYS.map(weekday => {
      const day = first.add({ days: week * 7 + weekday })
      return day.month === month.month ? day : undefined
    }),
  }))
}

/** Returns whether the next selected day becomes the end of the range. */
export function isRangeEndNext(range: DateTimeRange): boolean {
  return range.after !== undefined && (range.before === undefined || isReversed(range))
}

/** Returns the range after a day was selected. The earlier of two days is the start, whichever was selected first. */
export function getRangeAfterSelection(range: DateTimeRange, day: CalendarDate): DateTimeRange {
  const { after, before } = range
  const selected = toCalendarDateTime(day)
  if (after && isRangeEndNext(range)) {
    const first = toCalendarDateTime(toCalendarDate(after))
    return selected.compare(first) < 0
      ? { after: selected, before: first }
      : { after: first, before: selected }
  }
  return { after: selected, before: !after && before && selected.compare(before) <= 0 ? before : undefined }
}

/** The first of the two visible months, and the day in them that is the only tab stop. */
interface CalendarView {
  firstMonth: CalendarDate
  focusableDay: CalendarDate
}

/**
 * Returns the view with which the calendar opens. The first month contains the start of the range. If there is no
 * start, the second month contains the end, or else today.
 */
export function createInitialCalendarView(
  { after, before }: DateTimeRange,
  today: CalendarDate,
): CalendarView {
  const focusableDay = toCalendarDate(after ?? before ?? today)
  return {
    firstMonth: startOfMonth(after ? focusableDay : focusableDay.subtract({ months: 1 })),
    focusableDay,
  }
}

/** Returns a view that contains the day. The visible months change only as far as needed. */
export function getCalendarViewWithDay({ firstMonth }: CalendarView, day: CalendarDate): CalendarView {
  const month = startOfMonth(day)
  if (month.compare(firstMonth) < 0) return { firstMonth: month, focusableDay: day }
  const isAfterView = month.compare(firstMonth.add({ months: 1 })) > 0
  return { firstMonth: isAfterView ? month.subtract({ months: 1 }) : firstMonth, focusableDay: day }
}

/** Returns the day that a key moves the focus to. */
export function getDayForKeyPress(key: string, day: CalendarDate): CalendarDate | undefined {
  switch (key) {
    case 'ArrowLeft':
      return day.subtract({ days: 1 })
    case 'ArrowRight':
      return day.add({ days: 1 })
    case 'ArrowUp':
      return day.subtract({ days: 7 })
    case 'ArrowDown':
      return day.add({ days: 7 })
    case 'Home':
      return startOfWeek(day, CALENDAR_LOCALE)
    case 'End':
      return endOfWeek(day, CALENDAR_LOCALE)
    case 'PageUp':
      return day.subtract({ months: 1 })
    case 'PageDown':
      return day.add({ months: 1 })
    default:
      return undefined
  }
}
