import { createDateFormat } from '@/core/formats/date-format'

/** The month and the day, in words; nothing for a day that no calendar has. */
export function formatRequiredByDate(day: string | null, language: string): string | undefined {
  const [, year, month, dayOfMonth] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(day ?? '')?.map(Number) ?? []
  if (year === undefined || month === undefined || dayOfMonth === undefined) return undefined
  const date = new Date(2000, month - 1, dayOfMonth)
  // The years before 100 would be read as those of the last century.
  date.setFullYear(year, month - 1, dayOfMonth)
  if (date.getMonth() !== month - 1 || date.getDate() !== dayOfMonth) return undefined
  return createDateFormat(language, { month: 'long', day: 'numeric' }).format(date)
}
