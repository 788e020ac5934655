import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { HorizontalBarChart } from '../chart/horizontal-bar-chart'
import { ReportTable } from '../report/report-table'
import { formatShortDuration } from '../report/short-duration'
import type { PhoneNumberReportRow } from './number-rows'

const BATCH_SIZE = 50
const LABEL_WIDTH = 180

export function PhoneNumberReportChart({
  rows,
  shownCount,
}: {
  rows: readonly PhoneNumberReportRow[]
  shownCount: number
}) {
  const { t } = useTranslation()
  const bars = useMemo(
    () =>
      rows.map(row => ({
        key: row.number,
        label: row.displayNumber,
        value: row.calls,
        details: (
          <>
            <strong>{row.name}</strong>
            <p>{row.displayNumber}</p>
            <p>
              {t('numberComparisonChart.inboundCalls')}: {row.calls.toLocaleString()}
            </p>
            <p>
              {t('numberComparisonChart.avgDuration')}: {formatShortDuration(row.averageSeconds)}
            </p>
          </>
        ),
      })),
    [rows, t],
  )
  return (
    <HorizontalBarChart
      label={t('numberComparisonDashboard.chartTitle')}
      rows={bars}
      shownCount={shownCount}
      batchSize={BATCH_SIZE}
      labelWidth={LABEL_WIDTH}
    />
  )
}

export function PhoneNumberReportTable({ rows }: { rows: readonly PhoneNumberReportRow[] }) {
  const { t } = useTranslation()
  return (
    <ReportTable
      label={t('numberComparisonDashboard.chartTitle')}
      rows={rows}
      getKey={row => row.number}
      columns={[
        { title: t('numberComparisonTable.columns.name'), renderCell: row => row.name },
        { title: t('numberComparisonTable.columns.number'), renderCell: row => row.displayNumber },
        {
          title: t('numberComparisonTable.columns.inboundCalls'),
          renderCell: row => row.calls.toLocaleString(),
        },
        {
          title: t('numberComparisonTable.columns.avgDuration'),
          renderCell: row => formatShortDuration(row.averageSeconds),
        },
      ]}
    />
  )
}
