/*
 * Shows the number of callers in a queue and a panel of figures about its recent calls. The panel
 * turns the raw statistics into texts during rendering and holds no state: the chosen period goes
 * out through `onSettingsChange`, and new statistics come back as `summary`. The caller count is a
 * separate component, so that it can also be shown without the panel.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { formatSecondsClock } from '@/core/formats/durations'
import type { QueueStatistics } from '@/core/service/queues'
import type { QueueDashboardPreferences } from './dashboard-settings'
import styles from './queue-statistics-panel.module.css'
import { DashboardSettingSelect } from './settings-select'

const MINUTES_OF_HOUR = 60
/**
 * Apart from 30, these are whole hours, so the division in `formatValue` gives no fractions: 60
 * becomes 1 hour and 1440 becomes 24.
 */
const SAMPLE_MINUTES = [30, 60, 120, 360, 720, 1440]

/**
 * Shows a dash while the count is undefined; an empty queue shows 0.
 */
export function QueueCallerCount({ count }: { count: number | undefined }) {
  const { t } = useTranslation()
  return (
    <dl className={styles.callers}>
      <dt>{t('queueDashboard.metrics.callersInQueue')}</dt>
      <dd>{count ?? '-'}</dd>
    </dl>
  )
}

interface QueueStatisticsPanelProps {
  /**
   * Undefined until statistics have loaded; the figures are then blank and marked as busy.
   */
  summary: QueueStatistics | undefined
  settings: QueueDashboardPreferences
  onSettingsChange: (changes: Partial<QueueDashboardPreferences>) => void
  /** Rendered before the other figures. */
  children: ReactNode
}

/** Shows figures about recent calls, such as the answer rate and the longest wait. */
export function QueueStatisticsPanel({
  summary,
  settings,
  onSettingsChange,
  children,
}: QueueStatisticsPanelProps) {
  const { t } = useTranslation()
  // Each value is either undefined, without a summary, or a finished text. A rate of zero is the
  // text "0%", so it isn't mistaken for a missing value. `as const` keeps the names literal, as
  // they complete the translation keys below.
  const figures = [
    { name: 'answerRate', value: summary && formatShare(getAnswerRate(summary)) },
    { name: 'maxWait', value: summary && formatRounded(summary.max_wait_seconds) },
    { name: 'maxAbandoned', value: summary && formatRounded(summary.max_cancel_seconds), isBad: true },
    { name: 'averageAbandoned', value: summary && formatRounded(summary.avg_cancel_seconds) },
    { name: 'dropRate', value: summary && formatShare(getDropRate(summary)), isBad: true },
    { name: 'averageWait', value: summary && formatRounded(summary.avg_wait_seconds) },
  ] as const
  return (
    <section className={styles.panel}>
      <DashboardSettingSelect
        label={t('queueDashboard.metrics.sampleHistory')}
        name={t('queueDashboard.metrics.sampleHistoryAriaLabel')}
        values={SAMPLE_MINUTES}
        value={settings.sampleHistoryMinutes}
        formatValue={minutes =>
          minutes < MINUTES_OF_HOUR
            ? t('queueDashboard.settings.minutes', { count: minutes })
            : t('queueDashboard.settings.hours', { count: minutes / MINUTES_OF_HOUR })
        }
        onChange={sampleHistoryMinutes => onSettingsChange({ sampleHistoryMinutes })}
      />
      <div className={styles.row}>
        {children}
        <dl className={styles.figures}>
          {figures.map(({ name, value, ...figure }) => (
            <div
              key={name}
              data-bad={'isBad' in figure || undefined}
              aria-busy={value === undefined || undefined}
            >
              <dt>{t(`queueDashboard.metrics.${name}`)}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      </div>
    </section>
  )
}

/** Counts only answered and canceled calls; others may still be waiting. */
function getAnswerRate({ total_answered, total_canceled }: QueueStatistics): number {
  // The sum is taken before `||`, so the 1 replaces only a sum of zero and prevents 0 / 0. With 45
  // answered and 5 canceled calls the rate is 45 / 50 = 0.9; with neither it is 0.
  return total_answered / (total_answered + total_canceled || 1)
}

/**
 * Divides by all calls, unlike the answer rate, so the two needn't add up to 100%. With 45
 * answered, 5 canceled and 60 calls in total, they are 90% and 8%.
 */
function getDropRate({ total_canceled, total_calls }: QueueStatistics): number {
  return total_calls ? total_canceled / total_calls : 0
}

/**
 * Takes a fraction, not a percentage: 0.083 becomes "8%".
 */
function formatShare(share: number): string {
  return `${Math.round(share * 100)}%`
}

/**
 * Rounds first, so that the clock format gets whole seconds: 12.6 is passed on as 13.
 */
function formatRounded(seconds: number): string {
  return formatSecondsClock(Math.round(seconds))
}
