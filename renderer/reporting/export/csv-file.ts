// The figures of a report as a file for spreadsheets. It is made in the page.
import { saveFile } from '@/core/page/save-file'
import { appI18n } from '@/core/texts/app-i18n'

const MOST_ROWS = 100_000
const MOST_BYTES = 50 * 1024 * 1024

/** Tells spreadsheets that the text is UTF-8. */
const BYTE_ORDER_MARK = '\uFEFF'

/** Spreadsheets read such a text as a formula, and names are written by anybody. */
const FORMULA = /^[\t\r]|^[ \t\r]*[=+\-@]/

/** An apostrophe in front would hide a phone number from searches in other lists. */
const PHONE_NUMBER = /^[+\d ()-]+$/

type Cell = string | number

export interface CsvTable {
  /** What the name of the file begins with. */
  name: string
  headers: string[]
  rows: Cell[][]
}

/** Why there is no file, in words for the user. */
export class CsvRefusal extends Error {}

/** Throws a `CsvRefusal` for what no spreadsheet would open. */
export function saveCsv({ name, headers, rows }: CsvTable, now = new Date()): void {
  if (rows.length > MOST_ROWS) {
    const values = { count: rows.length.toLocaleString(), max: MOST_ROWS.toLocaleString() }
    throw new CsvRefusal(appI18n.t('dashboards.csvExport.tooManyRows', { replace: values }))
  }
  const text = new Blob([writeCsv([headers, ...rows])])
  if (text.size > MOST_BYTES) {
    const size = (text.size / 1024 / 1024).toFixed(1)
    throw new CsvRefusal(appI18n.t('dashboards.csvExport.tooLarge', { size }))
  }
  const file = new Blob([BYTE_ORDER_MARK, text], { type: 'text/csv;charset=utf-8;' })
  saveFile(file, `${name}_${formatMoment(now)}.csv`)
}

function writeCsv(rows: readonly Cell[][]): string {
  return rows.map(row => row.map(writeCell).join(',')).join('\n')
}

function writeCell(cell: Cell): string {
  if (typeof cell === 'number') return String(cell)
  const text = FORMULA.test(cell) && !PHONE_NUMBER.test(cell) ? `'${cell}` : cell
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}

/** 2025-03-03_09-05-07 */
function formatMoment(now: Date): string {
  const join = (...parts: number[]) => parts.map(part => String(part).padStart(2, '0')).join('-')
  const date = join(now.getFullYear(), now.getMonth() + 1, now.getDate())
  return `${date}_${join(now.getHours(), now.getMinutes(), now.getSeconds())}`
}
