import { useQuery } from '@tanstack/react-query'
import { useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { AnswerRateSegment } from '@/core/service/reporting'
import { useApi } from '@/core/session/use-api'
import { cutToPeriod } from '../answer-counts'
import { PhoneNumberFilter } from '../filters/phone-number-filter'
import type { ReportedPbx } from '../report/in-pbx-time'
import { readPeriod } from '../report/period'
import { ReportBody } from '../report/report-body'
import { ReportPage, useReportRange } from '../report/report-page'
import { reportQuery } from '../report/report-query'
import type { ReportView } from '../report/view-toggle'
import { AnswerChart } from './answer-chart'
import { AnswerTable } from './answer-table'
import { sumAnswers, toAnswerRate, toAnswerTable } from './calculate-answer-rate'

export function AnswerRate({ pbxId, timeZone }: ReportedPbx) {
  const { t } = useTranslation()
  const { reporting } = useApi()
  const [range, setRange] = useReportRange(timeZone)
  const [chosen, setChosen] = useState<string[]>([])
  const [view, setView] = useState<ReportView>('chart')
  const period = readPeriod(range, timeZone)
  const [start, end] = typeof period === 'string' ? [] : [period.start, period.end]
  // Requests hours for long periods too, because the service doesn't count by the days of the PBX.
  const report = useQuery({
    ...reportQuery(
      'answer-rate',
      period,
      { pbx: pbxId, phone_number: chosen, group_by: 'hour' as const },
      reporting.getAnswerRate,
    ),
    select: useCallback(
      (found: AnswerRateSegment[]) => (start && end ? cutToPeriod(found, { start, end }) : found),
      [start, end],
    ),
  })
  const segments = report.data
  const hasFigures = typeof period !== 'string' && segments !== undefined && segments.length > 0
  return (
    <ReportPage
      title={t('inboundAnswerRate.header')}
      subtitle={t('inboundAnswerRate.subtitle')}
      filters={<PhoneNumberFilter chosen={chosen} onChange={setChosen} />}
      readTable={hasFigures ? () => toAnswerTable(segments, period, timeZone) : undefined}
      onRangeChange={setRange}
      {...{ timeZone, range }}
    >
      <ReportBody
        name="inboundAnswerRate"
        query={report}
        onViewChange={setView}
        {...{ period, view }}
        isEmpty={({ length }) => length === 0}
        countFigures={countFigures}
      >
        {(segments, period) =>
          view === 'chart' ? (
            <AnswerChart {...{ segments, period, timeZone }} />
          ) : (
            <AnswerTable {...{ pbxId, period, chosen }} />
          )
        }
      </ReportBody>
    </ReportPage>
  )

  function countFigures(segments: readonly AnswerRateSegment[]) {
    const answers = sumAnswers(segments)
    const { answered, missed } = answers
    return [
      {
        value: toAnswerRate(answers),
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
