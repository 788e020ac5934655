import { type ReactNode, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { HorizontalBarChart } from '../chart/horizontal-bar-chart'
import { PercentageBar } from '../report/percentage-bar'
import { ReportTable } from '../report/report-table'
import { formatShortDuration } from '../report/short-duration'
import { type ExtensionReportRow, getExtensionReportTotals } from './extension-rows'
import styles from './extension-views.module.css'

const BATCH_SIZE = 25
const LABEL_WIDTH = 220

interface ExtensionReportChartsProps {
  rows: readonly ExtensionReportRow[]
  shownCount: number
  showMore: ReactNode
}

export function ExtensionReportCharts({ rows, shownCount, showMore }: ExtensionReportChartsProps) {
  const { t } = useTranslation()
  const bars = useMemo(() => {
    const totalCalls = (row: ExtensionReportRow) => (
      <p>
        {t('extensionComparisonChart.totalCalls')}: {row.calls.toLocaleString()}
      </p>
    )
    const toBar = (row: ExtensionReportRow, value: number, details: ReactNode) => ({
      key: row.extension,
      label: row.label,
      value,
      details: (
        <>
          <strong>{row.label}</strong>
          {details}
        </>
      ),
    })
    return {
      calls: rows.map(row =>
        toBar(
          row,
          row.calls,
          <>
            {totalCalls(row)}
            <p>
              {t('extensionComparisonChart.avgDuration')}: {formatShortDuration(row.averageSeconds)}
            </p>
          </>,
        ),
      ),
      minutes: rows.map(row =>
        toBar(
          row,
          row.minutes,
          <>
            <p>
              {t('extensionComparisonChart.totalMinutes')}: {row.minutes.toLocaleString()}
            </p>
            {totalCalls(row)}
          </>,
        ),
      ),
    }
  }, [rows, t])
  const titles = {
    calls: t('extensionComparisonChart.totalCallsTitle'),
    minutes: t('extensionComparisonChart.totalMinutesTitle'),
  }
  return (['calls', 'minutes'] as const).map(figure => (
    <section key={figure} className={styles.chart}>
      <h4>{titles[figure]}</h4>
      <HorizontalBarChart
        label={titles[figure]}
        rows={bars[figure]}
        batchSize={BATCH_SIZE}
        labelWidth={LABEL_WIDTH}
        shownCount={shownCount}
      />
      {showMore}
    </section>
  ))
}

interface ExtensionReportTableProps {
  rows: readonly ExtensionReportRow[]
  shownCount: number
}

/** Percentages refer to all extensions, including those that aren't shown yet. */
export function ExtensionReportTable({ rows, shownCount }: ExtensionReportTableProps) {
  const { t } = useTranslation()
  const totals = useMemo(() => getExtensionReportTotals(rows), [rows])
  const renderPercentage = (part: number, total: number) => {
    const percent = total && (part / total) * 100
    return <PercentageBar tone="brand" percent={percent} text={`${percent.toFixed(1)}%`} />
  }
  return (
    <ReportTable
      label={t('extensionComparisonDashboard.chartTitle')}
      rows={rows.slice(0, shownCount)}
      getKey={row => row.extension}
      columns={[
        { title: t('extensionComparisonTable.columns.extension'), renderCell: row => row.label },
        { title: t('extensionComparisonTable.columns.calls'), renderCell: row => row.calls.toLocaleString() },
        {
          title: t('extensionComparisonTable.columns.percentCalls'),
          renderCell: row => renderPercentage(row.calls, totals.calls),
        },
        {
          title: t('extensionComparisonTable.columns.minutes'),
          renderCell: row => row.minutes.toLocaleString(),
        },
        {
          title: t('extensionComparisonTable.columns.percentMinutes'),
          renderCell: row => renderPercentage(row.minutes, totals.minutes),
        },
      ]}
    />
  )
}
