// Whether the user takes calls from the queues of this PBX, or is at lunch. Two services know parts of it; they
// are asked while anybody wants to know.
import { atom, getDefaultStore } from 'jotai'
import { Logger } from '@/core/logging/logger'
import { createOperations } from '@/core/service/route'
import type { GatewayAgentStatus, UserAgentRoutes } from '@/core/service/user-agents'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getApiFamilies } from '@/core/session/use-api'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { GatewayFailureWatch } from './gateway-failures'

export const QueueStatus = {
  InQueue: 'IN_QUEUE',
  OutOfQueue: 'OUT_OF_QUEUE',
  DoNotDisturb: 'DO_NOT_DISTURB',
  Offline: 'OFFLINE',
} as const
export type QueueStatus = (typeof QueueStatus)[keyof typeof QueueStatus]

/** One of those that the PBX's administrators have made, such as "Lunch". */
interface CustomStatusSelection {
  id: string
  label: string
  availability: 'Online' | 'Away'
  startTime: Date
}

interface AgentStatus {
  /** A `QueueStatus`, or the id of the custom status. */
  current: string
  custom?: CustomStatusSelection
  /** When the user began to take calls from the queues. */
  inQueueSince?: Date
}

const POLL_MS = 30_000
const NO_CUSTOM_STATUS_ID = '00000000-0000-0000-0000-000000000000'

const TRANSIENT_FAILURES_BEFORE_REPORT = 3

const failures = new GatewayFailureWatch('user-agent-status', TRANSIENT_FAILURES_BEFORE_REPORT)
const logger = new Logger('useCallQueue')
const store = getDefaultStore()

export const agentStatusAtom = atom<AgentStatus>({ current: QueueStatus.OutOfQueue })
agentStatusAtom.onMount = setStatus => {
  let asking = new AbortController()
  let agent = findAgent()
  const refresh = async () => {
    const { signal } = asking
    const status = await readAgentStatus(signal)
    if (status && !signal.aborted) setStatus(status)
  }
  void refresh()
  const timer = setInterval(refresh, POLL_MS)
  const unfollow = store.sub(userSessionDataAtom, () => {
    const before = agent
    agent = findAgent()
    if (agent === before) return
    // Nobody is at lunch on one PBX because they were on another.
    asking.abort()
    asking = new AbortController()
    setStatus({ current: QueueStatus.OutOfQueue })
    void refresh()
  })
  return () => {
    asking.abort()
    clearInterval(timer)
    unfollow()
  }
}

export function isAgentInQueue(): boolean {
  return store.get(agentStatusAtom).current === QueueStatus.InQueue
}

/** Another PBX or another line is another agent. */
function findAgent(): string {
  const { currentUserExtension, pbx } = store.get(userSessionDataAtom)
  return `${pbx?.uuid} ${currentUserExtension?.uuid}`
}

/** Nothing while either service has no answer, or one that says nothing about queues. */
async function readAgentStatus(signal: AbortSignal): Promise<AgentStatus | undefined> {
  const { currentUserExtension: extension, pbx } = store.get(userSessionDataAtom)
  if (!extension?.uuid || !pbx?.uuid) return undefined
  const gateway = createOperations<UserAgentRoutes>(getGatewayTransport())
  const getUserAgent = gateway.call(
    'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}',
  )
  const [queue, agent] = await Promise.all([
    getApiFamilies().queues.getQueueAgentStatus(extension.id, { signal }),
    getUserAgent(pbx.uuid, extension.uuid, { signal }),
  ])
  if (signal.aborted) return undefined
  if (agent.ok) failures.takeAnswer()
  else failures.takeFailure(agent, pbx.id)
  if (!queue.ok || !agent.ok) return undefined
  const changedAt = new Date(agent.data.updated_at)
  const custom = findCustomStatus(agent.data.agent_status)
  logger.debug('Queue status read', { status: queue.data.status, custom: custom?.name })
  if (queue.data.status === 'Available') return { current: QueueStatus.InQueue, inQueueSince: changedAt }
  if (custom) {
    const id = String(custom.id)
    const availability = custom.availability === 'Online' ? 'Online' : 'Away'
    return { current: id, custom: { id, label: custom.name, availability, startTime: changedAt } }
  }
  return queue.data.status === 'Logged Out' ? { current: QueueStatus.OutOfQueue } : undefined
}

function findCustomStatus(status: GatewayAgentStatus | null): GatewayAgentStatus | undefined {
  return status && String(status.id) !== '' && status.id !== NO_CUSTOM_STATUS_ID ? status : undefined
}
