import { addDays, startOfDay } from '@/core/formats/dates'
import { type DateTimeRange, isReversed } from '../date-range-presets'

/** The same day of another month, or its last one where it is too short. */
export function addMonths(date: Date, count: number): Date {
  const month = date.getMonth() + count
  const length = new Date(date.getFullYear(), month + 1, 0).getDate()
  return new Date(date.getFullYear(), month, Math.min(date.getDate(), length))
}

function startOfMonth(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), 1)
}

const WEEKS = [0, 1, 2, 3, 4, 5]
const WEEKDAYS = [0, 1, 2, 3, 4, 5, 6]

/**
 * Its days by week, from Sunday on. There are always six weeks, some of them empty, so that the calendar keeps its
 * height.
 */
export function listWeeks(month: Date): { week: number; days: (Date | undefined)[] }[] {
  return WEEKS.map(week => ({
    week,
    days: WEEKDAYS.map(weekday => {
      const day = new Date(month.getFullYear(), month.getMonth(), 1 - month.getDay() + week * 7 + weekday)
      return day.getMonth() === month.getMonth() ? day : undefined
    }),
  }))
}

/** Whether the next chosen day is the end of the range. */
export function isEndNext(range: DateTimeRange): boolean {
  return range.after !== undefined && (range.before === undefined || isReversed(range))
}

/** The range once this day is chosen too. Whichever way round two days are chosen, the earlier one begins. */
export function chooseDay(range: DateTimeRange, day: Date): DateTimeRange {
  const { after, before } = range
  if (after && isEndNext(range)) {
    const first = startOfDay(after)
    return day < first ? { after: day, before: first } : { after: first, before: day }
  }
  return { after: day, before: !after && before && day <= before ? before : undefined }
}

/** The first of the two months in view, and the one day in them that the Tab key leads to. */
interface CalendarView {
  firstMonth: Date
  reached: Date
}

/** So that the end of the range, or else the present, stands in the second month. */
export function openView({ after, before }: DateTimeRange, today: Date): CalendarView {
  return {
    firstMonth: startOfMonth(after ?? addMonths(before ?? today, -1)),
    reached: startOfDay(after ?? before ?? today),
  }
}

/** Turns no further than it must. */
export function reveal({ firstMonth }: CalendarView, day: Date): CalendarView {
  const month = startOfMonth(day)
  const reached = startOfDay(day)
  if (month < firstMonth) return { firstMonth: month, reached }
  return { firstMonth: month > addMonths(firstMonth, 1) ? addMonths(month, -1) : firstMonth, reached }
}

/** The day that a key leads to. */
export function findDayForKey(key: string, day: Date): Date | undefined {
  switch (key) {
    case 'ArrowLeft':
      return addDays(day, -1)
    case 'ArrowRight':
      return addDays(day, 1)
    case 'ArrowUp':
      return addDays(day, -7)
    case 'ArrowDown':
      return addDays(day, 7)
    case 'Home':
      return addDays(day, -day.getDay())
    case 'End':
      return addDays(day, 6 - day.getDay())
    case 'PageUp':
      return addMonths(day, -1)
    case 'PageDown':
      return addMonths(day, 1)
    default:
      return undefined
  }
}
