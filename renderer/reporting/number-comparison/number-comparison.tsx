import { useQuery } from '@tanstack/react-query'
import { useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useAllPhoneNumbersSingle } from '@/core/records/phone-numbers'
import type { PhoneNumberCallCounts } from '@/core/service/reporting'
import { useApi } from '@/core/session/use-api'
import { useShownRowCount } from '@/ui/list/rows-with-show-more'
import { PhoneNumbersFilter } from '../filters/phone-numbers-filter'
import { toReportPeriod } from '../report/period'
import { ReportBody } from '../report/report-body'
import { ReportPageLayout, useReportDateRangeState } from '../report/report-page-layout'
import { reportQuery } from '../report/report-query'
import { ReportRowsWithShowMore } from '../report/report-rows-with-show-more'
import type { ReportView } from '../report/view-toggle'
import type { ReportedPbx } from '../report/with-pbx-time-zone'
import {
  createPhoneNumberReportRows,
  type PhoneNumberReportRow,
  toPhoneNumberComparisonCsvTable,
} from './number-rows'
import { PhoneNumberReportChart, PhoneNumberReportTable } from './number-views'

const PAGE_SIZE = 50

export function PhoneNumberComparisonReport({ pbxId, timeZone }: ReportedPbx) {
  const { t } = useTranslation()
  const { reporting } = useApi()
  const [range, setRange] = useReportDateRangeState(timeZone)
  const [selectedNumbers, setSelectedNumbers] = useState<string[]>([])
  const [view, setView] = useState<ReportView>('chart')
  const rowCount = useShownRowCount(PAGE_SIZE, [view, range.after, range.before].join())
  const period = toReportPeriod(range, timeZone)
  const { data: numbers } = useAllPhoneNumbersSingle()
  const report = useQuery({
    ...reportQuery(
      'number-comparison',
      period,
      { pbx: pbxId, phone_number: selectedNumbers, group_by: 'phone_number' as const },
      reporting.getNumberComparison,
    ),
    select: useCallback(
      (segments: PhoneNumberCallCounts[]) =>
        createPhoneNumberReportRows(segments, { numbers, selectedNumbers }),
      [numbers, selectedNumbers],
    ),
  })
  const rows = report.data
  return (
    <ReportPageLayout
      title={t('numberComparisonFilters.numberComparison')}
      subtitle={t('numberComparisonFilters.subtitle')}
      filters={<PhoneNumbersFilter selected={selectedNumbers} onChange={setSelectedNumbers} />}
      getCsvTable={rows?.length ? () => toPhoneNumberComparisonCsvTable(rows) : undefined}
      onRangeChange={setRange}
      {...{ timeZone, range }}
    >
      <ReportBody
        name="numberComparisonDashboard"
        query={report}
        onViewChange={setView}
        {...{ period, view }}
        isEmpty={({ length }) => length === 0}
        getMetrics={getMetrics}
      >
        {rows => (
          <ReportRowsWithShowMore
            title={t('numberComparisonDashboard.chartTitle')}
            total={rows.length}
            pageSize={PAGE_SIZE}
            {...{ view, rowCount }}
          >
            {(shownCount, showMore) => (
              <>
                {view === 'chart' ? (
                  <PhoneNumberReportChart rows={rows} shownCount={shownCount} />
                ) : (
                  <PhoneNumberReportTable rows={rows.slice(0, shownCount)} />
                )}
                {showMore}
              </>
            )}
          </ReportRowsWithShowMore>
        )}
      </ReportBody>
    </ReportPageLayout>
  )

  function getMetrics(rows: readonly PhoneNumberReportRow[]) {
    const total = rows.reduce((sum, { calls }) => sum + calls, 0)
    const [top] = rows
    return [
      {
        value: total,
        label: t('numberComparisonDashboard.counters.totalCalls.title'),
        subtitle: t('numberComparisonDashboard.counters.totalCalls.subtitle'),
      },
      {
        value: rows.length,
        label: t('numberComparisonDashboard.counters.numberCount.title'),
        subtitle: t('numberComparisonDashboard.counters.numberCount.subtitle'),
      },
      {
        value: rows.length && Math.round(total / rows.length),
        label: t('numberComparisonDashboard.counters.averageCalls.title'),
        subtitle: t('numberComparisonDashboard.counters.averageCalls.subtitle'),
      },
      {
        value: top?.calls ?? 0,
        label: t('numberComparisonDashboard.counters.topNumber.title'),
        subtitle: top?.name ?? t('numberComparisonDashboard.notAvailable'),
      },
    ]
  }
}
