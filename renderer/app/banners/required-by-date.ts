import { createDateFormatter } from '@/core/formats/date-formatter'

/** Formats 2026-02-28 as "February 28". Returns undefined for an invalid date. */
export function formatRequiredByDate(day: string | null, language: string): string | undefined {
  const [, year, month, dayOfMonth] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(day ?? '')?.map(Number) ?? []
  if (year === undefined || month === undefined || dayOfMonth === undefined) return undefined
  const date = new Date(2000, month - 1, dayOfMonth)
  // The constructor would read the years 0 to 99 as 1900 to 1999.
  date.setFullYear(year, month - 1, dayOfMonth)
  if (date.getMonth() !== month - 1 || date.getDate() !== dayOfMonth) return undefined
  return createDateFormatter(language, { month: 'long', day: 'numeric' }).format(date)
}
