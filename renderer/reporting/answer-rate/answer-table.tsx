/*
 * Fetches the call counts of a PBX grouped by phone number and shows them with rates and totals.
 * The selected numbers are used twice: in the request, and in `createAnswerRateTableRows`, which
 * adds a row for each one that the response lacks. The query's `select` step builds the rows, so
 * the markup works with finished rows and not with segments.
 */
import { useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import type { AnswerRateCounts } from '@/core/service/reporting'
import { useApi } from '@/core/session/use-api'
import { QueryContent } from '@/ui/placeholder/query-content'
import { PercentageBar } from '../report/percentage-bar'
import type { ReportPeriod } from '../report/period'
import { reportQuery } from '../report/report-query'
import { ReportTable } from '../report/report-table'
import styles from './answer-table.module.css'
import { calculateAnswerRate, createAnswerRateTableRows } from './calculate-answer-rate'

interface AnswerRateTableProps {
  pbxId: number
  period: ReportPeriod
  /**
   * Pass the same array while the selection is unchanged. A new one gives `select` a new identity,
   * and the rows are built again.
   */
  selectedNumbers: readonly string[]
}

/** Lists the answer rate of each called number. Its request is sent only while the table is shown. */
export function AnswerRateTable({ pbxId, period, selectedNumbers }: AnswerRateTableProps) {
  const { t } = useTranslation()
  const { reporting } = useApi()
  // `select` derives the rows and leaves the cached response as it is. React Query runs it again
  // when the data or the function changes, so `useCallback` avoids rebuilding and sorting the rows
  // on unrelated renders.
  const numbers = useQuery({
    ...reportQuery(
      'answer-rate',
      period,
      { pbx: pbxId, phone_number: selectedNumbers, group_by: 'phone_number' as const },
      reporting.getAnswerRate,
    ),
    select: useCallback(
      (segments: AnswerRateCounts[]) => createAnswerRateTableRows(segments, selectedNumbers),
      [selectedNumbers],
    ),
  })
  // A selected number has a row even without calls, so the message for no data appears only if
  // nothing is selected and the response has no segments.
  return (
    <QueryContent query={numbers} errorTitle={t('inboundAnswerRate.table.errorLoading')}>
      {rows =>
        rows.length === 0 ? (
          <p role="status">{t('inboundAnswerRate.table.noData')}</p>
        ) : (
          <ReportTable
            label={t('inboundAnswerRate.header')}
            rows={rows}
            getKey={row => row.number}
            columns={[
              { title: t('inboundAnswerRate.table.columns.number'), renderCell: row => row.number },
              {
                title: t('inboundAnswerRate.table.columns.answerRate'),
                // With 3 answered and 1 missed calls, the text is 75% and the bar gets 75.
                renderCell: row => (
                  <PercentageBar
                    tone="green"
                    text={`${calculateAnswerRate(row)}%`}
                    percent={calculateAnswerRate(row)}
                  />
                ),
              },
              {
                title: t('inboundAnswerRate.table.columns.answered'),
                renderCell: row => <span className={styles.answered}>{row.answered.toLocaleString()}</span>,
              },
              {
                title: t('inboundAnswerRate.table.columns.missed'),
                renderCell: row => <span className={styles.missed}>{row.missed.toLocaleString()}</span>,
              },
              {
                title: t('inboundAnswerRate.table.columns.total'),
                renderCell: row => (row.answered + row.missed).toLocaleString(),
              },
            ]}
          />
        )
      }
    </QueryContent>
  )
}
