import type { PhoneNumber } from '@/core/service/phone-numbers'
import type { PhoneNumberCallCounts } from '@/core/service/reporting'
import { appI18n } from '@/core/texts/app-i18n'
import type { CsvTable } from '../export/csv-file'

export interface PhoneNumberReportRow {
  number: string
  displayNumber: string
  name: string
  calls: number
  seconds: number
  averageSeconds: number
}

interface PhoneNumberRowOptions {
  /** Phone numbers of the PBX. Undefined while they load. */
  numbers: readonly PhoneNumber[] | undefined
  /** Numbers that the report is filtered by. They are listed even without calls. */
  selectedNumbers: readonly string[]
}

/** Returns one row per number, with the most calls first. */
export function createPhoneNumberReportRows(
  segments: readonly PhoneNumberCallCounts[],
  { numbers, selectedNumbers }: PhoneNumberRowOptions,
): PhoneNumberReportRow[] {
  const names = new Map(numbers?.map(({ number, name }) => [number, name]))
  const numbersWithCalls = new Set(segments.map(({ phoneNumber }) => phoneNumber))
  const numbersWithoutCalls: PhoneNumberCallCounts[] = selectedNumbers
    .filter(number => !numbersWithCalls.has(number))
    .map(phoneNumber => ({ phoneNumber, counts: {} }))
  return [...segments, ...numbersWithoutCalls]
    .map(({ phoneNumber, counts: { calls = 0, seconds = 0 } }) => {
      const number = phoneNumber || appI18n.t('numberComparisonDashboard.unknown')
      const displayNumber = formatReportedNumber(number) || number
      return {
        number,
        displayNumber,
        name: names.get(number) || displayNumber,
        calls,
        seconds,
        averageSeconds: calls && Math.round(seconds / calls),
      }
    })
    .sort((one, other) => other.calls - one.calls)
}

/** Groups the digits of North American numbers, and leaves other numbers ungrouped. */
function formatReportedNumber(text: string): string {
  const digits = text.replace(/\D/g, '')
  if (/^[#*]/.test(text)) return text.charAt(0) + digits
  const isInternational = text.trim().startsWith('+')
  if (!isInternational && digits.length <= 6) return digits
  const [, country, area, office, line] = /^(1?)(\d{3})(\d{3})(\d{4})$/.exec(digits) ?? []
  if (isInternational && !country) return `+${digits}`
  return area ? `${isInternational ? '+1 ' : ''}(${area}) ${office}-${line}` : text
}

export function toPhoneNumberComparisonCsvTable(rows: readonly PhoneNumberReportRow[]): CsvTable {
  const { t } = appI18n
  return {
    name: 'number_comparison',
    headers: [
      t('dashboards.csvExport.headers.numberComparison.phoneNumber'),
      t('dashboards.csvExport.headers.numberComparison.displayNumber'),
      t('dashboards.csvExport.headers.numberComparison.name'),
      t('dashboards.csvExport.headers.numberComparison.inboundCalls'),
      t('dashboards.csvExport.headers.numberComparison.totalDurationSeconds'),
      t('dashboards.csvExport.headers.numberComparison.averageDurationSeconds'),
    ],
    rows: rows.map(row => [
      row.number,
      row.displayNumber,
      row.name,
      row.calls,
      row.seconds,
      row.averageSeconds,
    ]),
  }
}
