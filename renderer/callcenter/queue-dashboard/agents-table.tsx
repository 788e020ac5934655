/*
 * Draws the agents of one tab as a table, with a menu in each row to change the agent's status.
 * `isActive` decides everything that differs between the two kinds of agents: columns, widths,
 * texts, cells and menu items. `QueueAgentsTable` sets up the headers and the scrolling list, and
 * `AgentCells` fills a row. A choice in the menu goes to `onStatusSelect` with the agent; the
 * table keeps no state and changes only when new agents arrive.
 */
import { ChevronDown } from 'lucide-react'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import type { QueueAgent } from '@/core/service/queues'
import { getQueueStatusMenuItems, QUEUE_STATUS_MENU_SIZE } from '@/people/agent-queue/queue-status-menu'
import type { AgentStatus } from '@/telephony/agent-queue/call-center-agent-api'
import { QueueStatus } from '@/telephony/agent-queue/queue-status'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import { StatusBadge } from '@/ui/badge/status-badge'
import { ButtonVariant } from '@/ui/button/vantri-button'
import { ScrollingTable } from '@/ui/list/scrolling-table'
import { MenuButton } from '@/ui/menu/menu-button'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { formatQueueAgentTimestamp, formatTalkTime, getQueueAgentStatusDisplay } from './agent-labels'
import styles from './live-table.module.css'

interface QueueAgentsTableProps {
  agents: readonly QueueAgent[]
  /** Whether the agents are in the queue. */
  isActive: boolean
  customStatuses: readonly AgentStatus[] | undefined
  /** Must be a stable function, so that the rows don't re-render. */
  onStatusSelect: (agent: QueueAgent, status: string) => void
}

/**
 * Names, widths and the cells in `AgentCells` correspond by position: nine of each. A new column
 * has to be added in all three places, and its name needs a translation under `texts`.
 */
const ACTIVE = {
  texts: 'queueDashboard.activeAgentsTable',
  columns: [
    'agentName',
    'ext',
    'loggedIn',
    'talkTime',
    'answered',
    'missed',
    'status',
    'lastOffered',
    'action',
  ],
  widths: 'minmax(6rem, 1fr) 3.75rem 6.75rem 6.25rem 5.25rem 3.5rem 5rem 6.75rem 10.5rem',
  minWidth: '62rem',
} as const
/**
 * Five columns, matched by position in the same way. The middle one shows `lastStatusChange`, the
 * value that active agents have under `loggedIn`.
 */
const INACTIVE = {
  texts: 'queueDashboard.inactiveAgentsTable',
  columns: ['agent', 'ext', 'lastLoggedOut', 'status', 'action'],
  widths: 'minmax(6rem, 1fr) 3.75rem 6.75rem 6.5rem 10.5rem',
  minWidth: '39rem',
} as const

export function QueueAgentsTable({
  agents,
  isActive,
  customStatuses,
  onStatusSelect,
}: QueueAgentsTableProps) {
  const { t } = useTranslation()
  // Keeps its identity until a dependency changes. An inline function would be new on each render
  // and defeat the stable `onStatusSelect`.
  const renderCells = useCallback(
    (_index: number, agent: QueueAgent) => (
      <AgentCells {...{ agent, isActive, customStatuses, onStatusSelect }} />
    ),
    [isActive, customStatuses, onStatusSelect],
  )
  const { texts, widths, minWidth } = isActive ? ACTIVE : INACTIVE
  // Also reached when a search matches nobody, as the panel passes the filtered list. The return
  // must stay below the hooks, which have to run in the same order on each render.
  if (agents.length === 0) {
    return (
      <EmptyState title={t(`${texts}.emptyState.title`)} description={t(`${texts}.emptyState.description`)} />
    )
  }
  // Rows are keyed by extension, so an extension may occur only once in a list.
  return (
    <div className={styles.table}>
      <ScrollingTable
        label={t(`queueDashboard.agentsPanel.${isActive ? 'activeAgents' : 'inactiveAgents'}`)}
        columnWidths={widths}
        minWidth={minWidth}
        headers={
          isActive
            ? ACTIVE.columns.map(name => (
                <th key={name} scope="col">
                  {t(`queueDashboard.activeAgentsTable.${name}`)}
                </th>
              ))
            : INACTIVE.columns.map(name => (
                <th key={name} scope="col">
                  {t(`queueDashboard.inactiveAgentsTable.${name}`)}
                </th>
              ))
        }
        itemData={agents}
        getItemKey={agent => agent.extension}
        onBuildItemContent={renderCells}
      />
    </div>
  )
}

type AgentCellsProps = Omit<QueueAgentsTableProps, 'agents'> & { agent: QueueAgent }

function AgentCells({ agent, isActive, customStatuses, onStatusSelect }: AgentCellsProps) {
  const { t } = useTranslation()
  // Agents outside the queue are shown as offline whatever state the service reports for them. `as
  // const` keeps the color a literal type instead of a plain string.
  const status = isActive
    ? getQueueAgentStatusDisplay(agent)
    : { label: t('queueDashboard.agentRow.offline'), colorPalette: 'gray' as const }
  // The button has the same text in each row, so its `aria-label` adds the agent's name to tell
  // the rows apart for screen readers.
  const changeStatus = t('queueDashboard.agentRow.changeStatus')
  // The label can be free text from the service, so the config is built with that label as its
  // only key. Both kinds of rows use this cell, but active rows place it before the last offered
  // call.
  const badge = (
    <td>
      <StatusBadge status={status.label} config={{ [status.label]: status }} />
    </td>
  )
  return (
    <>
      <td className={styles.text}>{agent.name}</td>
      <td>
        <ExtensionBadge extension={agent.extension} size="sm" variant={ExtensionBadgeVariant.Gray} />
      </td>
      <td>{formatQueueAgentTimestamp(agent.lastStatusChange)}</td>
      {isActive ? (
        <>
          <td>{formatTalkTime(agent.talkTime)}</td>
          <td>{agent.callsAnswered ?? 0}</td>
          <td>{agent.noAnswerCount ?? 0}</td>
          {badge}
          <td>{formatQueueAgentTimestamp(agent.lastOfferedCall)}</td>
        </>
      ) : (
        badge
      )}
      <td>
        <MenuButton
          variant={ButtonVariant.Default_200}
          size="sm"
          label={changeStatus}
          aria-label={`${changeStatus}: ${agent.name}`}
          rightIcon={ChevronDown}
          selectedIndex={-1}
          items={getQueueStatusMenuItems(
            t,
            isActive ? QueueStatus.InQueue : QueueStatus.OutOfQueue,
            customStatuses,
          )}
          onSelect={value => onStatusSelect(agent, value)}
          menuOptions={QUEUE_STATUS_MENU_SIZE}
        />
      </td>
    </>
  )
}
