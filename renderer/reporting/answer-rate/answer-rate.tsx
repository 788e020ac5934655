/*
 * Shows how many inbound calls were answered, with metrics, a chart or table, and a CSV export.
 * The date range and the selected numbers make up one query for hourly counts. Its result is cut
 * to the period once, in `select`, and then feeds the metrics, the chart and the export alike. The
 * table receives the period and the numbers instead of these counts.
 */
import { useQuery } from '@tanstack/react-query'
import { useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { AnswerRateCounts } from '@/core/service/reporting'
import { useApi } from '@/core/session/use-api'
import { clampSegmentTimesToPeriod } from '../call-outcome-counts'
import { PhoneNumbersFilter } from '../filters/phone-numbers-filter'
import { toReportPeriod } from '../report/period'
import { ReportBody } from '../report/report-body'
import { ReportPageLayout, useReportDateRangeState } from '../report/report-page-layout'
import { reportQuery } from '../report/report-query'
import type { ReportView } from '../report/view-toggle'
import type { ReportedPbx } from '../report/with-pbx-time-zone'
import { AnswerRateTable } from './answer-table'
import { calculateAnswerRate, sumCallOutcomeCounts, toAnswerRateCsvTable } from './calculate-answer-rate'
import { CallOutcomeChart } from './call-outcome-chart'

export function AnswerRateReport({ pbxId, timeZone }: ReportedPbx) {
  const { t } = useTranslation()
  const { reporting } = useApi()
  const [range, setRange] = useReportDateRangeState(timeZone)
  const [selectedNumbers, setSelectedNumbers] = useState<string[]>([])
  // Held here because the report body changes it and the content below reads it. It is no part of
  // the query, so switching the view requests nothing new.
  const [view, setView] = useState<ReportView>('chart')
  // Can be a string instead of an object with a start and an end, so each use of the bounds has to
  // rule that out first.
  const period = toReportPeriod(range, timeZone)
  // Taken out of `period`, which is computed anew in each render. As long as both bounds stay the
  // same, the `select` callback keeps its identity and TanStack Query needn't run it again.
  // Without bounds, the counts pass through uncut.
  const [start, end] = typeof period === 'string' ? [] : [period.start, period.end]
  // Requests hourly counts for long periods too, because the service doesn't count by days in the time zone of the PBX.
  const report = useQuery({
    ...reportQuery(
      'answer-rate',
      period,
      { pbx: pbxId, phone_number: selectedNumbers, group_by: 'hour' as const },
      reporting.getAnswerRate,
    ),
    select: useCallback(
      (found: AnswerRateCounts[]) =>
        start && end ? clampSegmentTimesToPeriod(found, { start, end }) : found,
      [start, end],
    ),
  })
  // Already the output of `select`, and undefined until the first result arrives.
  const segments = report.data
  // Also tells TypeScript that `period` is an object and `segments` is defined where the CSV table
  // is built. This narrowing through a stored condition works because all three are `const`.
  const hasSegments = typeof period !== 'string' && segments !== undefined && segments.length > 0
  return (
    <ReportPageLayout
      title={t('inboundAnswerRate.header')}
      subtitle={t('inboundAnswerRate.subtitle')}
      filters={<PhoneNumbersFilter selected={selectedNumbers} onChange={setSelectedNumbers} />}
      getCsvTable={hasSegments ? () => toAnswerRateCsvTable(segments, period, timeZone) : undefined}
      onRangeChange={setRange}
      {...{ timeZone, range }}
    >
      <ReportBody
        name="inboundAnswerRate"
        query={report}
        onViewChange={setView}
        {...{ period, view }}
        isEmpty={({ length }) => length === 0}
        getMetrics={getMetrics}
      >
        {(segments, period) =>
          view === 'chart' ? (
            <CallOutcomeChart {...{ segments, period, timeZone }} />
          ) : (
            <AnswerRateTable {...{ pbxId, period, selectedNumbers }} />
          )
        }
      </ReportBody>
    </ReportPageLayout>
  )

  // A function declaration is hoisted, so the JSX above can use it although it follows the
  // `return`. It is nested to reach `t`.
  function getMetrics(segments: readonly AnswerRateCounts[]) {
    const outcomes = sumCallOutcomeCounts(segments)
    const { answered, missed } = outcomes
    // The total is the sum of the two counts next to it, not a figure of its own: 30 answered and
    // 10 missed calls show as 40.
    return [
      {
        value: calculateAnswerRate(outcomes),
        isPercentage: true,
        label: t('inboundAnswerRate.counters.answerRate.title'),
        subtitle: t('inboundAnswerRate.counters.answerRate.subtitle'),
      },
      {
        value: answered + missed,
        label: t('inboundAnswerRate.counters.totalCalls.title'),
        subtitle: t('inboundAnswerRate.counters.totalCalls.subtitle'),
      },
      {
        value: answered,
        label: t('inboundAnswerRate.counters.answered.title'),
        subtitle: t('inboundAnswerRate.counters.answered.subtitle'),
      },
      {
        value: missed,
        label: t('inboundAnswerRate.counters.missed.title'),
        subtitle: t('inboundAnswerRate.counters.missed.subtitle'),
      },
    ]
  }
}
