import { isGone } from '@/core/cache/failures'
import { Logger } from '@/core/logging/logger'
import type { GatewayUserAgent } from '@/core/service/user-agents'
import { getApiFamilies } from '@/core/session/use-api'
import { GatewayFailureWatch } from './gateway-failures'
import { type Agent, type AgentState, QueueStatus } from './queue-status'
import { findCustomStatus, getUserAgentGateway } from './user-agent-gateway'

const failures = new GatewayFailureWatch('user-agent-status', {
  transientFailuresBeforeReport: 3,
  mayBeUnknown: true,
})
const logger = new Logger('useCallQueue')

/**
 * Two services know parts of it. Nothing while either has no answer, or one that says nothing about queues; that there
 * is no such agent is an answer.
 */
export async function readAgentStatus(
  { pbx, extension }: Agent,
  signal: AbortSignal,
): Promise<AgentState | undefined> {
  const [queue, agent] = await Promise.all([
    getApiFamilies().queues.getQueueAgentStatus(extension.id, { signal }),
    getUserAgentGateway().getUserAgent(pbx.uuid, extension.uuid, { signal }),
  ])
  if (signal.aborted) return undefined
  if (agent.ok) failures.takeAnswer()
  else failures.takeFailure(agent, pbx.id)
  if ((!queue.ok && !isGone(queue)) || (!agent.ok && !isGone(agent))) return undefined
  const status = queue.ok ? queue.data.status : 'Logged Out'
  return describe(status, agent.ok ? agent.data : undefined)
}

function describe(status: string, agent: GatewayUserAgent | undefined): AgentState | undefined {
  const custom = findCustomStatus(agent?.agent_status)
  logger.debug('Queue status read', { status, custom: custom?.name })
  const since = agent && new Date(agent.updated_at)
  if (status === 'Available') return { current: QueueStatus.InQueue, since }
  if (custom) return { current: custom.id, custom, since }
  return status === 'Logged Out' ? { current: QueueStatus.OutOfQueue } : undefined
}
