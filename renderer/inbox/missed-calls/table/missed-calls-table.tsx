import { useQuery } from '@tanstack/react-query'
import { useCallback, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { useIsNarrow } from '@/core/page/window-size'
import { useUsersSelect } from '@/core/records/users'
import type { MissedCallRecord } from '@/core/service/calls'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import type { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { ScrollingTable } from '@/ui/list/scrolling-table'
import { ownMessageGroupsQuery } from '../../texts/message-groups'
import { useAssigneeOptions } from './assignee-select'
import { useFollowUpActionTexts } from './follow-up-actions'
import { useFollowUpStatusOptions } from './follow-up-status-select'
import { MissedCallCells } from './missed-call-cells'

const COLUMNS = [
  'dateTime',
  'from',
  'to',
  'type',
  'followUpTime',
  'followUpStatus',
  'assignedTo',
  'actions',
] as const

/** Minimum widths in rem. The remaining space is distributed in proportion. */
const COLUMN_WIDTHS = {
  small: [6.5, 7, 7, 3, 6, 8, 8, 4.5],
  large: [6.5, 7, 7, 3, 6, 13, 9, 4.5],
}
/** The gaps between the columns and the padding at both ends, in rem. */
const GAPS_AND_PADDING = 7.25

interface MissedCallsTableProps {
  pbxId: number
  calls: MissedCallRecord[]
  infiniteListProps: ReturnType<typeof getInfiniteListProps>
}

export function MissedCallsTable({ pbxId, calls, infiniteListProps }: MissedCallsTableProps) {
  const { t } = useTranslation()
  const { data: users } = useUsersSelect(pbxId)
  const assignees = useAssigneeOptions(users)
  const statuses = useFollowUpStatusOptions()
  const actionTexts = useFollowUpActionTexts()
  const hasTexting = useShowTexting()
  const { data: groups } = useQuery(ownMessageGroupsQuery(pbxId))
  const canText = hasTexting && groups !== undefined && groups.length > 0
  const headersId = useId()
  const renderCells = useCallback(
    (_index: number, call: MissedCallRecord) => (
      <MissedCallCells {...{ pbxId, call, assignees, statuses, actionTexts, canText, headersId }} />
    ),
    [pbxId, assignees, statuses, actionTexts, canText, headersId],
  )
  const widths = COLUMN_WIDTHS[useIsNarrow() ? 'small' : 'large']
  return (
    <ScrollingTable
      label={t('nav.missedCalls')}
      columnWidths={widths.map(width => `minmax(${width}rem, ${width}fr)`).join(' ')}
      minWidth={`${widths.reduce((sum, width) => sum + width, GAPS_AND_PADDING)}rem`}
      headers={COLUMNS.map(column => (
        <th key={column} id={`${headersId}-${column}`} scope="col" data-column={column}>
          {t(`missedCallsTable.columns.${column === 'actions' ? 'action' : column}`)}
        </th>
      ))}
      itemData={calls}
      getItemKey={call => call.id}
      onBuildItemContent={renderCells}
      {...infiniteListProps}
    />
  )
}
