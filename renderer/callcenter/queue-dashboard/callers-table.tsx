/*
 * Lists the callers of a queue, with the number, the wait, the name and a status badge.
 * `CallersTable` sorts the callers and hands each to `CallerCells`, which works out the label and
 * the color. The hold threshold and the fetch time travel down to the row, where a hook decides
 * whether this caller is late. Sorting and the rules for waiting live in the waiting-time module.
 */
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
  /** Returns when the callers were fetched, in milliseconds since 1970. */
  getFetchedAt: () => number
}

export function CallersTable({ callers, holdAlertThreshold, getFetchedAt }: CallersTableProps) {
  const { t } = useTranslation()
  // Waiting callers come first, the longest wait at the top. Sorted again only when a new array
  // arrives.
  const sortedCallers = useMemo(() => sortQueueCallers(callers), [callers])
  // `getFetchedAt` is a function, so the fetch time can change without a new renderer, as long as
  // the function itself stays the same.
  const renderCells = useCallback(
    (_index: number, caller: QueueCaller) => (
      <CallerCells {...{ caller, getFetchedAt }} threshold={holdAlertThreshold} />
    ),
    [holdAlertThreshold, getFetchedAt],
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
        itemData={sortedCallers}
        getItemKey={caller => caller.uuid}
        onBuildItemContent={renderCells}
      />
    </div>
  )
}

interface CallerCellsProps {
  caller: QueueCaller
  threshold: number
  getFetchedAt: () => number
}

function CallerCells({ caller, threshold, getFetchedAt }: CallerCellsProps) {
  const { t } = useTranslation()
  const isLate = useHasCallerWaitedTooLong(caller, threshold, getFetchedAt)
  const { callerNumber, cidNumber, cidName, score, state } = caller
  // `||` rather than `??`, so that an empty caller number also falls back to `cidNumber`.
  const number = callerNumber || cidNumber
  const texts: Record<string, string> = {
    Answered: t('queueDashboard.status.answered'),
    Abandoned: t('queueDashboard.status.cancelled'),
  }
  // Waiting is decided first. Other states without a text here appear as the service sent them,
  // and a missing one becomes an empty label.
  const label = isCallerWaiting(caller)
    ? t('queueDashboard.status.waiting')
    : (texts[state ?? ''] ?? state ?? '')
  // Being late outranks the state.
  const colorPalette = isLate ? 'red' : state === 'Answered' ? 'green' : 'gray'
  // `|| undefined` drops the attribute for callers who aren't late; React would write `false` as
  // "false", and a selector for `[data-late]` would still match. A number that can't be formatted
  // is shown raw, and a dash stands for none.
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
