import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { CallRecord } from '@/core/service/calls'
import type { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { ScrollingTable } from '@/ui/list/scrolling-table'
import { SortableColumnHeader } from '@/ui/list/sortable-column-header'
import { CallCells } from './call-cells'
import styles from './call-cells.module.css'
import type { CallTableSize } from './list-layout'

const COLUMN_WIDTHS: Record<CallTableSize, string> = {
  small: '6.25rem 3.75rem minmax(0, 1fr) 5.5rem',
  medium: '6.25rem 4rem minmax(0, 1fr) minmax(0, 1fr) 4.5rem 4.5rem',
  large: '7.5rem 8rem minmax(0, 1fr) minmax(0, 1fr) 6rem 6rem',
}
/** With less width, names would not be visible beside the navigation of a narrow window. */
const LEAST_WIDTH = '25rem'

interface CallsTableProps {
  calls: CallRecord[]
  size: CallTableSize
  chosenId: number | undefined
  /** The query string of the page's URL. */
  search: string
  ordering: string
  onOrderingChange: (ordering: string) => void
  growth: ReturnType<typeof getInfiniteListProps>
}

export function CallsTable({
  calls,
  size,
  chosenId,
  search,
  ordering,
  onOrderingChange,
  growth,
}: CallsTableProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  // The URL of a call keeps the search of the list beside it.
  const getAddress = useCallback(
    ({ id }: CallRecord) => `${AppRoute.CALLS}/${id}${search && `?${search}`}`,
    [search],
  )
  const drawCells = useCallback(
    (_index: number, call: CallRecord, isChosen: boolean) => (
      <CallCells {...{ call, isChosen, size }} address={getAddress(call)} />
    ),
    [size, getAddress],
  )
  // The URL may contain several orders. The columns show only the first.
  const sorting = { ordering: ordering.split(',')[0], onOrderingChange }
  const plain = (title: string) => <th scope="col">{title}</th>
  return (
    <ScrollingTable
      label={t('callsTable.label')}
      columnWidths={COLUMN_WIDTHS[size]}
      minWidth={LEAST_WIDTH}
      headers={
        <>
          <SortableColumnHeader
            {...sorting}
            field="started_at"
            label={t('callsTable.columns.dateTime')}
            columnHeaderProps={{ className: styles.oneLine }}
          />
          {plain(t('callsTable.columns.outcome'))}
          {size === 'small' ? (
            plain(t('callsTable.columns.toFrom'))
          ) : (
            <>
              {plain(t('callsTable.columns.from'))}
              {plain(t('callsTable.columns.to'))}
            </>
          )}
          <SortableColumnHeader
            {...sorting}
            field="duration_in_seconds"
            label={t('callsTable.columns.duration')}
          />
          {size !== 'small' && plain(t('callsTable.columns.transcript'))}
        </>
      }
      itemData={calls}
      getItemKey={call => call.id}
      selectedItemIndex={calls.findIndex(call => call.id === chosenId)}
      onBuildItemContent={drawCells}
      onRowPressed={call => navigate(getAddress(call))}
      {...growth}
    />
  )
}
