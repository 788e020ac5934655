import { useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import type { QueueCaller } from '@/core/service/queues'
import { StatusBadge } from '@/ui/badge/status-badge'
import { ScrollingTable } from '@/ui/list/scrolling-table'
import { EmptyState } from '@/ui/placeholder/empty-state'
import styles from './live-table.module.css'
import {
  formatWaitingTime,
  isCallerWaiting,
  sortQueueCallers,
  useHasCallerWaitedTooLong,
} from './waiting-time'

interface CallersTableProps {
  callers: readonly QueueCaller[]
  holdAlertThreshold: number
  /** Returns when the callers were fetched. */
  readAt: () => number
}

export function CallersTable({ callers, holdAlertThreshold, readAt }: CallersTableProps) {
  const { t } = useTranslation()
  const ordered = useMemo(() => sortQueueCallers(callers), [callers])
  const drawCells = useCallback(
    (_index: number, caller: QueueCaller) => (
      <CallerCells {...{ caller, readAt }} threshold={holdAlertThreshold} />
    ),
    [holdAlertThreshold, readAt],
  )
  if (callers.length === 0) {
    return (
      <EmptyState
        title={t('queueDashboard.callersTable.emptyState.title')}
        description={t('queueDashboard.callersTable.emptyState.description')}
      />
    )
  }
  return (
    <div className={styles.table}>
      <ScrollingTable
        label={t('queueDashboard.callersTable.title')}
        columnWidths="minmax(8rem, 1fr) minmax(4.75rem, 7.5rem) minmax(6rem, 1fr) 5.5rem"
        minWidth="27.75rem"
        isOnlyText
        headers={
          <>
            <th scope="col">{t('queueDashboard.callersTable.callerNumber')}</th>
            <th scope="col">{t('queueDashboard.callersTable.callTime')}</th>
            <th scope="col">{t('queueDashboard.callersTable.callerName')}</th>
            <th scope="col">{t('queueDashboard.callersTable.status')}</th>
          </>
        }
        itemData={ordered}
        getItemKey={caller => caller.uuid}
        onBuildItemContent={drawCells}
      />
    </div>
  )
}

interface CallerCellsProps {
  caller: QueueCaller
  threshold: number
  readAt: () => number
}

function CallerCells({ caller, threshold, readAt }: CallerCellsProps) {
  const { t } = useTranslation()
  const isLate = useHasCallerWaitedTooLong(caller, threshold, readAt)
  const { callerNumber, cidNumber, cidName, score, state } = caller
  const number = callerNumber || cidNumber
  const texts: Record<string, string> = {
    Answered: t('queueDashboard.status.answered'),
    Abandoned: t('queueDashboard.status.cancelled'),
  }
  const label = isCallerWaiting(caller)
    ? t('queueDashboard.status.waiting')
    : (texts[state ?? ''] ?? state ?? '')
  const colorPalette = isLate ? 'red' : state === 'Answered' ? 'green' : 'gray'
  return (
    <>
      <td data-late={isLate || undefined}>{formatPhoneNumber(number) || number || '-'}</td>
      <td className={styles.wait}>{formatWaitingTime(score)}</td>
      <td className={styles.text}>{cidName || '-'}</td>
      <td>
        <StatusBadge status={label} config={{ [label]: { label, colorPalette } }} />
      </td>
    </>
  )
}
