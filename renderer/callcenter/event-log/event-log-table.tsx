/*
 * Renders the event log as a table with a row for each status change of an agent. The parent
 * passes the events, the users and the paging props; nothing is fetched here. Users become a map
 * from uuid to name, and the cell renderer reads it for each row.
 */
import { useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { AgentStatusChangeRecord } from '@/core/service/call-center-agents'
import { DateTimeCell } from '@/ui/list/date-time-cell'
import type { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { ScrollingTable } from '@/ui/list/scrolling-table'

/**
 * Translation keys of the headers. Their order must match the cells in `renderCells` and the five
 * widths in `columnWidths`.
 */
const COLUMNS = ['when', 'who', 'status', 'inQueue', 'changedBy'] as const

interface EventLogTableProps {
  events: readonly AgentStatusChangeRecord[]
  /** Undefined while they load. */
  users: readonly { uuid: string; name: string }[] | undefined
  infiniteListProps: ReturnType<typeof getInfiniteListProps>
}

export function EventLogTable({ events, users, infiniteListProps }: EventLogTableProps) {
  const { t } = useTranslation()
  // Stays undefined while users load, so the name cell is empty then. "Unknown" appears only once
  // the list is there and lacks the uuid.
  const names = useMemo(() => users && new Map(users.map(({ uuid, name }) => [uuid, name])), [users])
  // A change without an initiating user counts as made by the system; one with a user but no name
  // shows "unknown".
  const renderCells = useCallback(
    (_index: number, event: AgentStatusChangeRecord) => (
      <>
        <td>
          <DateTimeCell moment={event.created_at} />
        </td>
        <td>{names && (names.get(event.user_uuid) ?? t('eventLogTable.unknown'))}</td>
        <td>{event.agent_status}</td>
        <td>{t(event.logged_in ? 'eventLogTable.yes' : 'eventLogTable.no')}</td>
        <td>
          {event.initiated_by_user_uuid
            ? event.initiated_by_name || t('eventLogTable.unknown')
            : t('eventLogTable.system')}
        </td>
      </>
    ),
    [names, t],
  )
  return (
    <ScrollingTable
      label={t('eventLog.title')}
      columnWidths="7.5rem minmax(6rem, 2fr) minmax(5rem, 1fr) 4.5rem minmax(6rem, 2fr)"
      minWidth="34rem"
      isOnlyText
      headers={COLUMNS.map(name => (
        <th key={name} scope="col">
          {t(`eventLogTable.${name}`)}
        </th>
      ))}
      itemData={events}
      getItemKey={event => event.id}
      onBuildItemContent={renderCells}
      {...infiniteListProps}
    />
  )
}
