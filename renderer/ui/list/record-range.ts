import { formatCount } from '@/core/texts/counts'
import { type TranslationFunction, translateText } from '@/core/texts/translate-text'
import type { ListPageSize } from './use-pagination'

/** The first and last record on a page, counted from 1, and the number of all records. */
interface RecordRange {
  start: number
  end: number
  total: number
}

export function getRecordRange(page: number, pageSize: ListPageSize, total: number): RecordRange | undefined {
  if (total < 0) return undefined
  if (total === 0) return { start: 0, end: 0, total }
  if (pageSize === 'All') return { start: 1, end: total, total }
  return { start: (page - 1) * pageSize + 1, end: Math.min(page * pageSize, total), total }
}

export function formatRecordRange(
  { start, end, total }: RecordRange,
  t: TranslationFunction | undefined,
  i18nPrefix: string,
): string {
  if (total === 0) return translateText(t, `${i18nPrefix}.recordRangeEmpty`, '0 of 0')
  const values = { start: formatCount(start), end: formatCount(end), total: formatCount(total) }
  const text = translateText(t, `${i18nPrefix}.recordRange`, '{{start}}—{{end}} of {{total}}', values)
  return fillPlaceholdersKeepMissing(text, values)
}

/** Fills the placeholders that a translation has left in the text. Those without a value stay visible. */
function fillPlaceholdersKeepMissing(text: string, values: Record<string, unknown>): string {
  return text.replace(/\{\{(\w+)\}\}/g, (placeholder, name: string) => String(values[name] ?? placeholder))
}
