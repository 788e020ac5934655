import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CenteredMessage } from '@/ui/text/centered-message'
import type { InvalidReportPeriodReason, ReportPeriod } from './period'
import styles from './report-body.module.css'
import { type LabeledMetricValue, ReportMetrics } from './report-metrics'
import { type ReportView, ReportViewToggle } from './view-toggle'

export type ReportName = 'inboundAnswerRate' | 'numberComparisonDashboard' | 'extensionComparisonDashboard'

interface ReportBodyProps<Data> {
  name: ReportName
  period: ReportPeriod | InvalidReportPeriodReason
  query: {
    data: Data | undefined
    error: unknown
    errorUpdateCount: number
    refetch: () => Promise<{ isError: boolean }>
  }
  view: ReportView
  onViewChange: (view: ReportView) => void
  getMetrics: (data: Data) => LabeledMetricValue[]
  /** Returns whether there were no calls in the period. */
  isEmpty: (data: Data) => boolean
  children: (data: Data, period: ReportPeriod) => ReactNode
}

/** Shows the figures of a report above its chart or table, or the reason why there are none. */
export function ReportBody<Data>({
  name,
  period,
  query,
  view,
  onViewChange,
  getMetrics,
  isEmpty,
  children,
}: ReportBodyProps<Data>) {
  const { t } = useTranslation()
  if (period === 'missing') return <CenteredMessage message={t('dateTimeRange.selectDateRange')} />
  if (period === 'invalid') return <CenteredMessage message={t(`${name}.invalidDateRange`)} />
  if (period === 'tooLarge') {
    return (
      <div role="alert" className={styles.tooLarge}>
        <p>{t(`${name}.dateRangeTooLarge`)}</p>
        <p>{t(`${name}.dateRangeAdjustPrompt`)}</p>
      </div>
    )
  }
  // After a failure, the placeholders of the counters would suggest that figures are still loading.
  const hasFailed = query.data === undefined && (Boolean(query.error) || query.errorUpdateCount > 0)
  return (
    <div className={styles.body}>
      {!hasFailed && <ReportMetrics metrics={query.data && getMetrics(query.data)} />}
      <section className={styles.card}>
        <ReportViewToggle view={view} onChange={onViewChange} />
        <QueryContent
          query={query}
          loading={
            <div className={styles.waiting}>
              <LoadingState title="" />
            </div>
          }
          errorTitle={t(`${name}.dashboard.errorText`)}
        >
          {data =>
            isEmpty(data) ? (
              <p role="status" className={styles.nothing}>
                {t(`${name}.dashboard.noDataText`)}
              </p>
            ) : (
              children(data, period)
            )
          }
        </QueryContent>
      </section>
    </div>
  )
}
