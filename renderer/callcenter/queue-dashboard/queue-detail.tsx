/*
 * Polls one queue and lays out its callers, its agents and, behind a feature flag, its statistics.
 * The settings come in as props and go back out through `onSettingsChange`, so a new refresh
 * interval takes effect once it returns as a prop and reaches the polling options that the queries
 * share. The query results also feed `usePollingError`, whose notice can refetch them together.
 * Data that was already loaded stays on screen below that notice.
 */
import { useQuery } from '@tanstack/react-query'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { FeatureFlag, useFeatureFlag } from '@/core/analytics/feature-flags'
import { createPollingInterval, queryClient } from '@/core/cache/query-client'
import type { Extension } from '@/core/service/extensions'
import type { Pbx } from '@/core/service/pbxes'
import type { QueueAgent } from '@/core/service/queues'
import { useCustomStatuses } from '@/telephony/agent-queue/use-custom-statuses'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { changeAgentStatusAsSupervisor } from '../change-status/change-as-supervisor'
import { AgentsPanel } from './agents-panel'
import { CallersTable } from './callers-table'
import type { QueueDashboardPreferences } from './dashboard-settings'
import { usePollingError } from './polling'
import { PollingErrorNotice } from './polling-error-notice'
import styles from './queue-detail.module.css'
import { queueAgentsQuery, queueCallersQuery, queueStatisticsQuery } from './queue-queries'
import { QueueCallerCount, QueueStatisticsPanel } from './queue-statistics-panel'
import { DashboardSettingSelect } from './settings-select'

/**
 * Runs from 5 seconds (index 0) to 300 seconds (index 59) in steps of 5.
 */
const HOLD_ALERT_SECONDS = Array.from({ length: 60 }, (_, index) => (index + 1) * 5)
/**
 * In seconds, while `refreshInterval` is kept in milliseconds; the selector below divides by 1000
 * to show it and multiplies to store it, so 15 is saved as 15000.
 */
const REFRESH_SECONDS = [15, 25, 30, 45, 60]

interface QueueDetailProps {
  pbx: Pbx
  queue: Extension
  settings: QueueDashboardPreferences
  /**
   * Gets only the changed setting, so the receiver has to merge it with the others.
   */
  onSettingsChange: (changes: Partial<QueueDashboardPreferences>) => void
}

/** Shows the callers, agents and figures of a queue, and polls for changes. */
export function QueueDetail({ pbx, queue, settings, onSettingsChange }: QueueDetailProps) {
  const { t } = useTranslation()
  const { isEnabled: hasStatistics } = useFeatureFlag(FeatureFlag.ReportingQueueMetrics)
  const { refreshInterval, holdAlertThreshold, sampleHistoryMinutes: minutes } = settings
  const polling = { refetchInterval: createPollingInterval(refreshInterval) }
  const callers = useQuery({ ...queueCallersQuery(pbx, queue), ...polling })
  const agents = useQuery({ ...queueAgentsQuery(pbx, queue), ...polling })
  // Without the feature flag the query stays idle, as `enabled` is false. The minutes are part of
  // its key, so choosing another period starts a separate cache entry, and the figures are blank
  // until that one loads.
  const summary = useQuery({
    ...queueStatisticsQuery(pbx, queue, { minutes, refreshInterval }),
    ...polling,
    enabled: hasStatistics,
  })
  // Leaves out the disabled statistics, because `refetch` ignores `enabled` and would request them
  // anyway.
  const queries = [callers, agents, ...(hasStatistics ? [summary] : [])]
  const pollingError = usePollingError(queries, refreshInterval)
  // A failed `refetch` resolves with `isError` instead of rejecting, so `Promise.all` waits for
  // all queries, and one failure is enough to make the result false.
  const refetch = async () => {
    const results = await Promise.all(queries.map(query => query.refetch()))
    return results.every(({ isError }) => !isError)
  }
  const notice = pollingError && <PollingErrorNotice {...{ pollingError, refetch }} />

  const customStatuses = useCustomStatuses(pbx)
  // Reads the time from the cache when called, not when rendered, so the function keeps its
  // identity between polls and still returns the latest fetch. Waiting times count on from that
  // moment: a caller fetched with a score of 50 reaches a threshold of 60 ten seconds after it.
  const getFetchedAt = useCallback(
    () => queryClient.getQueryState(queueCallersQuery(pbx, queue).queryKey)?.dataUpdatedAt ?? Date.now(),
    [pbx, queue],
  )
  const handleStatusSelect = useCallback(
    (agent: QueueAgent, status: string) => {
      // The part before the "@" identifies the line, so "abc@host" gives "abc".
      const [lineUuid = ''] = agent.agent.split('@')
      void changeAgentStatusAsSupervisor(pbx, lineUuid, status, { source: 'queue-dashboard-update' })
    },
    [pbx],
  )

  // Takes up the whole view only while both lists are missing. Once either has data, the layout
  // appears and the other list shows its own loading state, or nothing if there is a polling
  // error.
  if (!callers.data && !agents.data) return notice ?? <LoadingState title={t('queueDashboard.loading')} />
  // Built once because it has two possible places: inside the statistics panel, or in the callers'
  // row when there are no statistics.
  const count = <QueueCallerCount count={callers.data?.length} />
  return (
    <div className={styles.detail}>
      {notice}
      {hasStatistics && (
        <QueueStatisticsPanel summary={summary.data} {...{ settings, onSettingsChange }}>
          {count}
        </QueueStatisticsPanel>
      )}
      <div className={styles.row}>
        {!hasStatistics && count}
        <section className={styles.callers} aria-label={t('queueDashboard.callersTable.title')}>
          <header className={styles.header}>
            <h3>{t('queueDashboard.callersTable.title')}</h3>
            <div className={styles.settings}>
              <DashboardSettingSelect
                label={t('queueDashboard.settings.alertHoldTime')}
                name={t('queueDashboard.settings.alertHoldTimeAriaLabel')}
                values={HOLD_ALERT_SECONDS}
                value={holdAlertThreshold}
                formatValue={seconds => t('queueDashboard.settings.secondsShort', { count: seconds })}
                onChange={seconds => onSettingsChange({ holdAlertThreshold: seconds })}
              />
              <DashboardSettingSelect
                label={t('queueDashboard.settings.refreshEvery')}
                name={t('queueDashboard.settings.refreshAriaLabel')}
                values={REFRESH_SECONDS}
                value={refreshInterval / 1000}
                formatValue={seconds => t('queueDashboard.settings.secondsShort', { count: seconds })}
                onChange={seconds => onSettingsChange({ refreshInterval: seconds * 1000 })}
              />
            </div>
          </header>
          {callers.data ? (
            <CallersTable callers={callers.data} {...{ holdAlertThreshold, getFetchedAt }} />
          ) : (
            !pollingError && <LoadingState />
          )}
        </section>
      </div>
      {agents.data ? (
        <AgentsPanel {...agents.data} customStatuses={customStatuses} onStatusSelect={handleStatusSelect} />
      ) : (
        !pollingError && <LoadingState />
      )}
    </div>
  )
}
