import type { ExtensionCallCounts } from '@/core/service/reporting'
import { appI18n } from '@/core/texts/app-i18n'
import type { CsvTable } from '../export/csv-file'

export interface ExtensionReportRow {
  extension: string
  label: string
  calls: number
  seconds: number
  minutes: number
  averageSeconds: number
}

interface ExtensionTotals {
  calls: number
  /** Rounded from the sum of all seconds. The rounded minutes of the rows may add up to another number. */
  minutes: number
  /** The extension with the most calls, or the first of several. */
  top: ExtensionReportRow | undefined
}

const collator = new Intl.Collator()

export function createExtensionReportRows(
  segments: readonly ExtensionCallCounts[],
  getLabel: (extension: string) => string,
): ExtensionReportRow[] {
  return segments
    .map(({ extension, counts: { calls = 0, seconds = 0 } }) => ({
      extension,
      label: getLabel(extension),
      calls,
      seconds,
      minutes: Math.round(seconds / 60),
      averageSeconds: calls && Math.round(seconds / calls),
    }))
    .sort((one, other) => collator.compare(one.label, other.label))
}

export function getExtensionReportTotals(rows: readonly ExtensionReportRow[]): ExtensionTotals {
  const maxCalls = Math.max(...rows.map(({ calls }) => calls))
  return {
    calls: rows.reduce((sum, { calls }) => sum + calls, 0),
    minutes: Math.round(rows.reduce((sum, { seconds }) => sum + seconds, 0) / 60),
    top: rows.find(({ calls }) => calls === maxCalls && calls > 0),
  }
}

export function toExtensionComparisonCsvTable(rows: readonly ExtensionReportRow[]): CsvTable {
  const { t } = appI18n
  return {
    name: 'extension_comparison',
    headers: [
      t('dashboards.csvExport.headers.extensionComparison.extension'),
      t('dashboards.csvExport.headers.extensionComparison.totalCalls'),
      t('dashboards.csvExport.headers.extensionComparison.totalMinutes'),
      t('dashboards.csvExport.headers.extensionComparison.totalDurationSeconds'),
      t('dashboards.csvExport.headers.extensionComparison.averageDurationSeconds'),
    ],
    rows: rows.map(row => [row.label, row.calls, row.minutes, row.seconds, row.averageSeconds]),
  }
}
