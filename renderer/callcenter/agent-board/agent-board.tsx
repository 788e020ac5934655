import { UserCog } from 'lucide-react'
import { useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { usePbxLineExtensions } from '@/core/records/extensions'
import type { CallCenterAgentRecord } from '@/core/service/call-center-agents'
import type { Extension } from '@/core/service/extensions'
import type { Pbx } from '@/core/service/pbxes'
import type { UserSummary } from '@/core/service/users'
import { useUserSession } from '@/core/session/use-user-session'
import { getQueueStatusMenuItems, QUEUE_STATUS_MENU_SIZE } from '@/people/agent-queue/queue-status-menu'
import type { AgentStatus } from '@/telephony/agent-queue/call-center-agent-api'
import { useCustomStatuses } from '@/telephony/agent-queue/use-custom-statuses'
import { InitialsAvatar } from '@/ui/avatar/initials-avatar'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import { StatusDot } from '@/ui/badge/status-dot'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { ScrollingTable } from '@/ui/list/scrolling-table'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { MenuPlacement } from '@/ui/menu/popup'
import { changeAgentStatusAsSupervisor } from '../change-status/change-as-supervisor'
import styles from './agent-board.module.css'
import {
  formatAgentStateStart,
  formatTimeInState,
  getAgentFirstAndLastName,
  getAgentStateDisplay,
} from './agent-state'

const LINES_CACHE_TIME_MS = 60 * 60_000
const COLUMNS = ['agent', 'extension', 'currentStatus', 'timeInStatus', 'startedAt', 'actions'] as const

interface AgentBoardProps {
  pbx: Pbx
  agents: readonly CallCenterAgentRecord[]
  now: number
}

export function AgentBoard({ pbx, agents, now }: AgentBoardProps) {
  const { t } = useTranslation()
  const customStatuses = useCustomStatuses(pbx)
  const { data: lines } = usePbxLineExtensions({ pbxId: pbx.id, options: { gcTime: LINES_CACHE_TIME_MS } })
  const users = useUserSession(session => session.pbxUsers)
  const linesByUuid = useMemo(() => new Map(lines?.results.map(line => [line.uuid, line])), [lines])
  const usersById = useMemo(() => new Map(users?.map(user => [user.id, user])), [users])
  const renderCells = useCallback(
    (_index: number, agent: CallCenterAgentRecord) => (
      <AgentCells
        {...{ pbx, agent, customStatuses, now }}
        line={linesByUuid.get(agent.extension_uuid)}
        user={usersById.get(agent.user_id)}
      />
    ),
    [pbx, customStatuses, now, linesByUuid, usersById],
  )
  return (
    <ScrollingTable
      label={t('agentStatusFilters.header')}
      columnWidths="minmax(10rem, 2fr) 5rem minmax(6rem, 1fr) minmax(6rem, 1fr) minmax(8rem, 1fr) 4rem"
      minWidth="46rem"
      headers={COLUMNS.map(name => (
        <th key={name} scope="col">
          {t(`agentStatusTable.${name}`)}
        </th>
      ))}
      itemData={agents}
      getItemKey={agent => agent.id}
      onBuildItemContent={renderCells}
    />
  )
}

interface AgentCellsProps {
  pbx: Pbx
  agent: CallCenterAgentRecord
  line: Extension | undefined
  user: UserSummary | undefined
  customStatuses: readonly AgentStatus[] | undefined
  now: number
}

function AgentCells({ pbx, agent, line, user, customStatuses, now }: AgentCellsProps) {
  const { t } = useTranslation()
  const { firstName, lastName } = getAgentFirstAndLastName(agent, user)
  const name = `${firstName} ${lastName}`.trim()
  const state = getAgentStateDisplay(agent)
  const changeStatus = t('agentStatusActions.tooltip.changeStatus')
  return (
    <>
      <td className={styles.agent}>
        <InitialsAvatar size="sm" {...{ firstName, lastName }} />
        <span className={styles.name}>{name}</span>
      </td>
      <td>
        {line && <ExtensionBadge extension={line.number} size="sm" variant={ExtensionBadgeVariant.Gray} />}
      </td>
      <td className={styles.state}>
        <StatusDot variant={state.color} label={state.label} />
      </td>
      <td>{formatTimeInState(agent.updated_at, now)}</td>
      <td>{formatAgentStateStart(agent.updated_at)}</td>
      <td>
        <IconMenuButton
          icon={UserCog}
          size="sm"
          variant={IconButtonVariant.Default_200}
          tooltipText={changeStatus}
          ariaLabel={`${changeStatus}: ${name}`}
          items={getQueueStatusMenuItems(t, state.value, customStatuses)}
          onSelect={status => void changeAgentStatusAsSupervisor(pbx, agent.extension_uuid, status)}
          menuOptions={{ ...QUEUE_STATUS_MENU_SIZE, placement: MenuPlacement.BottomRight }}
        />
      </td>
    </>
  )
}
