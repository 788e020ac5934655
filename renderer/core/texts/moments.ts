import { createDateFormat, type DateFormat } from '@/core/formats/date-format'
import { appI18n } from './app-i18n'

const formats = new Map<string, DateFormat>()

/** The day and the time, as records tell them; a dash for none. */
export function describeMoment(moment: string | null | undefined): string {
  return describe(moment, { dateStyle: 'medium', timeStyle: 'short' })
}

/** The day alone, of a moment or of a record that knows no time: `2027-03-31`. */
export function describeDay(day: string | null | undefined): string {
  // Without a time it would count as midnight in London, which is the day before in most offices.
  return describe(day && /^\d{4}-\d{2}-\d{2}$/.test(day) ? `${day}T00:00` : day, { dateStyle: 'medium' })
}

/** The time of day alone. */
export function describeTime(moment: string): string {
  return describe(moment, { timeStyle: 'short' })
}

function describe(moment: string | null | undefined, options: Intl.DateTimeFormatOptions): string {
  const instant = new Date(moment ?? Number.NaN)
  return Number.isNaN(instant.getTime()) ? '—' : getFormat(appI18n.language, options).format(instant)
}

/** Made once: that takes longer than to draw the rest of a row. */
function getFormat(language: string, options: Intl.DateTimeFormatOptions): DateFormat {
  const key = `${language} ${options.dateStyle} ${options.timeStyle}`
  const format = formats.get(key) ?? createDateFormat(language, options)
  formats.set(key, format)
  return format
}
