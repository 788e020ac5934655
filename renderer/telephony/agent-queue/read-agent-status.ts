import { isNotFoundError } from '@/core/cache/failures'
import { Logger } from '@/core/logging/logger'
import type { CallCenterAgentRecord } from '@/core/service/call-center-agents'
import { getApiFamilies } from '@/core/session/use-api'
import { getCallCenterAgentApi, toCustomStatus } from './call-center-agent-api'
import { GatewayErrorReporter } from './gateway-errors'
import { type Agent, QueueStatus, type TimedAgentStatus } from './queue-status'

const errorReporter = new GatewayErrorReporter('user-agent-status', {
  transientFailuresBeforeReport: 3,
  mayBeUnknown: true,
})
const logger = new Logger('useCallQueue')

/**
 * Fetches the status of any agent, who may be the user, from the queues and the gateway. Returns `undefined` if the
 * queues don't respond or report nothing new. An agent that doesn't exist is out of the queue. `previous` is the status
 * before the requests.
 */
export async function fetchAgentStatus(
  { pbx, extension }: Agent,
  previous: TimedAgentStatus,
  signal: AbortSignal,
): Promise<TimedAgentStatus | undefined> {
  const [queue, agent] = await Promise.all([
    getApiFamilies().queues.getQueueAgentStatus(extension.id, { signal }),
    getCallCenterAgentApi().getUserAgent(pbx.uuid, extension.uuid, { signal }),
  ])
  if (signal.aborted) return undefined
  if (agent.ok) errorReporter.handleSuccess()
  else errorReporter.handleError(agent, pbx.id)
  if (!queue.ok && !isNotFoundError(queue)) return undefined
  const status = queue.ok ? queue.data.status : 'Logged Out'
  if (!agent.ok && !isNotFoundError(agent)) return getStateFromQueues(status, previous)
  return combineStates(status, agent.ok ? agent.data : undefined, previous)
}

/** Determines the status without the gateway. It must at least be right about whether the agent receives calls. */
function getStateFromQueues(status: string, previous: TimedAgentStatus): TimedAgentStatus | undefined {
  const wasInQueue = previous.current === QueueStatus.InQueue
  if (status === 'Available') return wasInQueue ? previous : { current: QueueStatus.InQueue }
  const isChange = wasInQueue || previous.current === undefined
  return status === 'Logged Out' && isChange ? { current: QueueStatus.OutOfQueue } : undefined
}

function combineStates(
  status: string,
  agent: CallCenterAgentRecord | undefined,
  previous: TimedAgentStatus,
): TimedAgentStatus | undefined {
  const custom = toCustomStatus(agent?.agent_status)
  logger.debug('Queue status read', { status, custom: custom?.name })
  const getStartTime = (current: string) => {
    if (agent?.updated_at) return new Date(agent.updated_at)
    // If the gateway sends no time, the timer starts now and continues at the next poll.
    return (previous.current === current && previous.since) || new Date()
  }
  if (status === 'Available')
    return { current: QueueStatus.InQueue, since: agent && getStartTime(QueueStatus.InQueue) }
  if (custom) return { current: custom.id, custom, since: getStartTime(custom.id) }
  return status === 'Logged Out' ? { current: QueueStatus.OutOfQueue } : undefined
}
