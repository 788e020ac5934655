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

/** Its weeks begin on Sunday. */
export const CALENDAR_LOCALE = 'en-US'

/**
 * Its days by week, from Sunday on. There are always six weeks, some of them empty, so that the calendar keeps its
 * height.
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

/** Whether the next chosen day is the end of the range. */
export function isEndNext(range: DateTimeRange): boolean {
  return range.after !== undefined && (range.before === undefined || isReversed(range))
}

/** The range once this day is chosen too. Whichever way round two days are chosen, the earlier one begins. */
export function chooseDay(range: DateTimeRange, day: CalendarDate): DateTimeRange {
  const { after, before } = range
  const chosen = toCalendarDateTime(day)
  if (after && isEndNext(range)) {
    const first = toCalendarDateTime(toCalendarDate(after))
    return chosen.compare(first) < 0 ? { after: chosen, before: first } : { after: first, before: chosen }
  }
  return { after: chosen, before: !after && before && chosen.compare(before) <= 0 ? before : undefined }
}

/** The first of the two months in view, and the one day in them that the Tab key leads to. */
interface CalendarView {
  firstMonth: CalendarDate
  reached: CalendarDate
}

/** So that the end of the range, or else the present, stands in the second month. */
export function openView({ after, before }: DateTimeRange, today: CalendarDate): CalendarView {
  const reached = toCalendarDate(after ?? before ?? today)
  return { firstMonth: startOfMonth(after ? reached : reached.subtract({ months: 1 })), reached }
}

/** Turns no further than it must. */
export function reveal({ firstMonth }: CalendarView, day: CalendarDate): CalendarView {
  const month = startOfMonth(day)
  if (month.compare(firstMonth) < 0) return { firstMonth: month, reached: day }
  const isBehind = month.compare(firstMonth.add({ months: 1 })) > 0
  return { firstMonth: isBehind ? month.subtract({ months: 1 }) : firstMonth, reached: day }
}

/** The day that a key leads to. */
export function findDayForKey(key: string, day: CalendarDate): CalendarDate | undefined {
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
