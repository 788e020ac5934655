import { isGone } from '@/core/cache/failures'
import { createUserLogger } from '@/core/session/use-logger'
import { changeAgentStatus } from '@/telephony/agent-queue/change-agent'
import { type Agent, QueueStatus } from '@/telephony/agent-queue/queue-status'
import { tellFailedQueueChange } from './queue-failure'

const MOST_RETRIES = 3

const logger = createUserLogger('QueueLogout')

/**
 * No caller is to be led to this agent any more: the phone has been turned off, or the agent mode. Nobody waits for
 * it, and only a failure is told.
 */
export async function logOutOfQueues(agent: Agent): Promise<void> {
  try {
    await changeAgentStatus(agent, QueueStatus.OutOfQueue, { retries: MOST_RETRIES })
  } catch (failure) {
    // Whoever is in no queue need not be known as an agent.
    if (isGone(failure)) {
      logger.info('Queue logout skipped: extension not in a call queue')
      return
    }
    logger.error('Queue logout failed', failure)
    tellFailedQueueChange(failure)
  }
}
