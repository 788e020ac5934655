import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { DateTimeRange } from '@/ui/date-range/date-range-presets'
import { DateTimeRangeButton } from '@/ui/date-range/date-time-range-button'
import { useInMemoryDateRange } from '@/ui/date-range/in-memory-date-range'
import { MenuPlacement } from '@/ui/menu/popup'
import type { CsvTable } from '../export/csv-file'
import { ExportCsvButton } from '../export/export-csv-button'
import { FilterFieldLayout } from '../filters/filter-field-layout'
import styles from './report-page-layout.module.css'

/** Returns a date range and its setter. The range starts as today in the time zone of the PBX. */
export function useReportDateRangeState(timeZone: string) {
  return useInMemoryDateRange('today', timeZone)
}

interface ReportPageLayoutProps {
  title: string
  subtitle: string
  timeZone: string
  range: DateTimeRange
  onRangeChange: (range: DateTimeRange) => void
  /** Filters beside the date range. */
  filters: ReactNode
  /** Undefined while there is nothing to export. */
  getCsvTable: (() => CsvTable) | undefined
  children: ReactNode
}

export function ReportPageLayout({
  title,
  subtitle,
  timeZone,
  range,
  onRangeChange,
  filters,
  getCsvTable,
  children,
}: ReportPageLayoutProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <div>
          <h2>{title}</h2>
          <p>{subtitle}</p>
        </div>
        <div className={styles.filters}>
          <FilterFieldLayout label={t('reportingFilters.dateRange')}>
            <DateTimeRangeButton
              dateTimeRange={range}
              onValueChange={onRangeChange}
              useExtendedDates
              appearance="report"
              menuPlacement={MenuPlacement.BottomLeft}
              timeZone={timeZone}
            />
          </FilterFieldLayout>
          {filters}
          <ExportCsvButton getTable={getCsvTable} />
        </div>
      </header>
      {children}
    </div>
  )
}
