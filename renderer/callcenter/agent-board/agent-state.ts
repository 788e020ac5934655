import { createDateFormatter } from '@/core/formats/date-formatter'
// Formats the name and state of an agent for the agent board.
import type { CallCenterAgentRecord } from '@/core/service/call-center-agents'
import type { UserSummary } from '@/core/service/users'
import { appI18n } from '@/core/texts/app-i18n'
import { toCustomStatus } from '@/telephony/agent-queue/call-center-agent-api'
import { QueueStatus } from '@/telephony/agent-queue/queue-status'
import { StatusDotColor } from '@/ui/badge/status-dot'

const MINUTE_MS = 60_000

/** `value` is a status for `changeAgentStatus`. A custom status is ignored while the agent is in the queue. */
export function getAgentStateDisplay({ agent_status, logged_in }: CallCenterAgentRecord) {
  if (logged_in) {
    const label = appI18n.t('agentStatusTable.status.inQueue')
    return { value: QueueStatus.InQueue, color: StatusDotColor.Green, label }
  }
  const custom = toCustomStatus(agent_status)
  if (!custom) {
    const label = appI18n.t('agentStatusTable.status.offline')
    return { value: QueueStatus.OutOfQueue, color: StatusDotColor.Gray, label }
  }
  const { id, availability } = custom
  const color = availability === 'Away' ? StatusDotColor.Red : StatusDotColor.Blue
  return { value: id, color, label: availability }
}

/** Uses the name from the gateway, or from the PBX if the gateway has none. */
export function getAgentFirstAndLastName(agent: CallCenterAgentRecord, user: UserSummary | undefined) {
  const [first = '', ...others] = (user?.full_name ?? '').split(/\s+/)
  return {
    firstName: agent.user_first_name || first,
    lastName: agent.user_last_name || others.join(' '),
  }
}

const UNKNOWN_TIME = '-'

export function formatTimeInState(since: string | null | undefined, now: number): string {
  if (!since) return UNKNOWN_TIME
  const minutes = Math.floor((now - Date.parse(since)) / MINUTE_MS)
  if (minutes < 1) return 'Just Now'
  if (minutes < 60) return `${minutes} mins`
  const hours = Math.floor(minutes / 60)
  return `${hours} ${hours === 1 ? 'hour' : 'hours'}`
}

const startFormat = createDateFormatter('en-US', {
  month: 'short',
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
  hour12: true,
})

/** Formats as JAN 5, 3:07 PM. */
export function formatAgentStateStart(since: string | null | undefined): string {
  if (!since) return UNKNOWN_TIME
  return startFormat.format(new Date(since)).toUpperCase()
}
