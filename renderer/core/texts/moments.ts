import { createDateFormatter } from '@/core/formats/date-formatter'
import { appI18n } from './app-i18n'

/** Formats a date and time. Returns a dash if it is missing. */
export function formatDateTime(moment: string | null | undefined): string {
  return formatMoment(moment, { dateStyle: 'medium', timeStyle: 'short' })
}

/** Formats the date of a point in time, or a date without a time, such as `2027-03-31`. */
export function formatDate(day: string | null | undefined): string {
  // A date without a time would be parsed as midnight UTC, which is the previous day in America.
  return formatMoment(day && /^\d{4}-\d{2}-\d{2}$/.test(day) ? `${day}T00:00` : day, { dateStyle: 'medium' })
}

/** Formats the time of day. */
export function formatTimeOfDay(moment: string): string {
  return formatMoment(moment, { timeStyle: 'short' })
}

function formatMoment(moment: string | null | undefined, options: Intl.DateTimeFormatOptions): string {
  const instant = new Date(moment ?? Number.NaN)
  return Number.isNaN(instant.getTime())
    ? '—'
    : createDateFormatter(appI18n.language, options).format(instant)
}
