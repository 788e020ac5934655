import { useTranslation } from 'react-i18next'
import type { ConnectionEvent } from '@/telephony/realtime/connection-history'
import type { HealthLevel } from '../health'
import { HealthDot } from '../health-indicator'
import styles from './connection-event-list.module.css'

const APPEARANCES = {
  online: ['statusPanel.eventOnline', 'healthy'],
  offline: ['statusPanel.eventOffline', 'down'],
  'ws-connected': ['statusPanel.eventWsConnected', 'healthy'],
  'ws-reconnecting': ['statusPanel.eventWsReconnecting', 'degraded'],
  'ws-suspended': ['statusPanel.eventWsSuspended', 'idle'],
  'ws-disconnected': ['statusPanel.eventWsDisconnected', 'down'],
} as const satisfies Record<ConnectionEvent['kind'], readonly [string, HealthLevel]>

/** Lists the events, the newest first. */
export function ConnectionEventList({ events }: { events: readonly ConnectionEvent[] }) {
  const { t } = useTranslation()
  if (events.length === 0) return <p>{t('statusPanel.noEvents')}</p>
  return (
    <ol className={styles.events}>
      {events.toReversed().map(({ at, kind }) => {
        const [labelKey, level] = APPEARANCES[kind]
        return (
          <li key={`${at} ${kind}`}>
            <HealthDot level={level} />
            <span>{t(labelKey)}</span>
            <code>{formatClockTime(at)}</code>
          </li>
        )
      })}
    </ol>
  )
}

/** Formats as 09:05:07. */
function formatClockTime(at: number): string {
  const time = new Date(at)
  return [time.getHours(), time.getMinutes(), time.getSeconds()]
    .map(part => String(part).padStart(2, '0'))
    .join(':')
}
