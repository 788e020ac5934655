import { getDefaultStore } from 'jotai'
import { Logger } from '@/core/logging/logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { changeAgentStatus } from '@/telephony/agent-queue/change-agent'
import { showQueueStatusErrorDialog } from './queue-status-error-dialog'

const MAX_RETRIES = 3

const logger = new Logger('useCallQueue')

/**
 * Changes the user's own agent status. The screen shows it immediately, and the previous one again if the request
 * fails.
 */
export async function changeOwnAgentStatus(status: string): Promise<void> {
  const { currentUserExtension: extension, pbx } = getDefaultStore().get(userSessionDataAtom)
  if (!pbx || !extension) return
  try {
    await changeAgentStatus({ pbx, extension }, status, { retries: MAX_RETRIES })
  } catch (failure) {
    logger.warn('Failed to update queue status', { status, failure })
    showQueueStatusErrorDialog(failure)
  }
}
