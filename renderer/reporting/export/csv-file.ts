// Creates the CSV file of a report in the browser.
import { downloadBlob } from '@/core/page/save-file'
import { appI18n } from '@/core/texts/app-i18n'

const MAX_ROWS = 100_000
const MAX_BYTES = 50 * 1024 * 1024

/** Marks the text as UTF-8 for spreadsheets. */
const BYTE_ORDER_MARK = '\uFEFF'

/** Matches texts that spreadsheets would run as a formula. Callers could choose such a name. */
const FORMULA = /^[\t\r]|^[ \t\r]*[=+\-@]/

/** Phone numbers are exported without the apostrophe that disables formulas, so that they match other lists. */
const PHONE_NUMBER = /^[+\d ()-]+$/

type Cell = string | number

export interface CsvTable {
  /** Start of the file name. */
  name: string
  headers: string[]
  rows: Cell[][]
}

/** Reports why a table can't be exported. The message is shown to the user. */
export class CsvExportError extends Error {}

/** Throws a `CsvExportError` if the file would be too large for spreadsheets. */
export function downloadCsv({ name, headers, rows }: CsvTable, now = new Date()): void {
  if (rows.length > MAX_ROWS) {
    const values = { count: rows.length.toLocaleString(), max: MAX_ROWS.toLocaleString() }
    throw new CsvExportError(appI18n.t('dashboards.csvExport.tooManyRows', { replace: values }))
  }
  const text = new Blob([formatCsv([headers, ...rows])])
  if (text.size > MAX_BYTES) {
    const size = (text.size / 1024 / 1024).toFixed(1)
    throw new CsvExportError(appI18n.t('dashboards.csvExport.tooLarge', { size }))
  }
  const file = new Blob([BYTE_ORDER_MARK, text], { type: 'text/csv;charset=utf-8;' })
  downloadBlob(file, `${name}_${formatTimestamp(now)}.csv`)
}

function formatCsv(rows: readonly Cell[][]): string {
  return rows.map(row => row.map(formatCell).join(',')).join('\n')
}

function formatCell(cell: Cell): string {
  if (typeof cell === 'number') return String(cell)
  const text = FORMULA.test(cell) && !PHONE_NUMBER.test(cell) ? `'${cell}` : cell
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}

/** Formats as 2025-03-03_09-05-07. */
function formatTimestamp(now: Date): string {
  const join = (...parts: number[]) => parts.map(part => String(part).padStart(2, '0')).join('-')
  const date = join(now.getFullYear(), now.getMonth() + 1, now.getDate())
  return `${date}_${join(now.getHours(), now.getMinutes(), now.getSeconds())}`
}
