import { isNotFoundError } from '@/core/cache/failures'
import { createUserLogger } from '@/core/session/use-logger'
import { changeAgentStatus } from '@/telephony/agent-queue/change-agent'
import { findOwnAgents } from '@/telephony/agent-queue/own-agents'
import { type Agent, QueueStatus } from '@/telephony/agent-queue/queue-status'
import { showQueueStatusErrorDialog } from './queue-status-error-dialog'

const MAX_RETRIES = 3

const logger = createUserLogger('QueueLogout')

/**
 * Logs the agent out of the queues after the phone or the agent mode was turned off. Runs in the background, and
 * shows only failures.
 */
export async function logOutOfQueues(agent: Agent): Promise<void> {
  try {
    await changeAgentStatus(agent, QueueStatus.OutOfQueue, { retries: MAX_RETRIES })
  } catch (failure) {
    // The service may not know an extension that is in no queue, so there is nothing to log out of.
    if (isNotFoundError(failure)) {
      logger.info('Queue logout skipped: extension not in a call queue')
      return
    }
    logger.error('Queue logout failed', failure)
    showQueueStatusErrorDialog(failure)
  }
}

/** Logs the user out of the queues of all PBXs on which they have selected a line. */
export function logOutOfAllQueues(): void {
  for (const search of findOwnAgents()) {
    void search.then(agent => agent && logOutOfQueues(agent), showQueueStatusErrorDialog)
  }
}
