/*
 * Turns a point in time into a short label by comparing calendar days in the local time zone, not
 * elapsed hours. The checks go from the narrowest case to the widest, and the first match wins.
 * The language of `appI18n` decides the words, the first day of the week and the date format.
 */
import {
  type CalendarDate,
  fromDate,
  getLocalTimeZone,
  isSameDay,
  startOfWeek,
  toCalendarDate,
  today,
} from '@internationalized/date'
import { createDateFormatter } from '@/core/formats/date-formatter'
import { appI18n } from './app-i18n'

/** Formats a day for lists: "Today", "Yesterday", a weekday in the current week, or a date. Empty without a value. */
export function dateFormatter(value: Date | string | number | null | undefined): string {
  // Must come before `new Date`, which turns null into 1970 instead of an invalid date. The number
  // 0 passes as a real time.
  if (value == null || value === '') return ''
  const date = new Date(value)
  if (Number.isNaN(date.getTime())) {
    console.error('dateFormatter: Invalid date string provided')
    return 'Invalid Date'
  }
  const now = today(getLocalTimeZone())
  const day = toCalendarDate(fromDate(date, getLocalTimeZone()))
  if (isSameDay(day, now)) return appI18n.t('today')
  if (isSameDay(day, now.subtract({ days: 1 }))) return appI18n.t('yesterday')
  // Comparing the first days of both weeks also works across the end of a month or year. A later
  // day of this week gets its weekday too.
  const isThisWeek = isSameDay(getWeekStart(day), getWeekStart(now))
  return createDateFormatter(appI18n.language, isThisWeek ? { weekday: 'long' } : {}).format(date)
}

function getWeekStart(day: CalendarDate): CalendarDate {
  return startOfWeek(day, appI18n.language)
}
