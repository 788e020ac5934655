import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { changeAgentStatus } from './change-agent'
import { findOwnAgents } from './own-agents'
import { type Agent, QueueStatus } from './queue-status'

/** The longest time by which a slow service may delay a sign-out. */
const TIMEOUT_MS = 3_000

const logger = createUserLogger('useLogoutCleanup')

/**
 * Removes the user from the queues of all PBXs before a sign-out, so that no caller is sent to an absent agent. Never
 * rejects.
 */
export async function leaveQueuesBeforeSignOut(): Promise<void> {
  // The current PBX may have no agent statuses, but the user can still be in the queues of another.
  if (!getDefaultStore().get(appSettingsAtom).callCenter.isEnabled) return
  const signal = AbortSignal.timeout(TIMEOUT_MS)
  // An earlier change, for which this one waits, may never get a response.
  const timeout = new Promise(resolve => signal.addEventListener('abort', resolve))
  const leave = async (search: Promise<Agent | undefined>) => {
    const agent = await search
    if (agent)
      await changeAgentStatus(agent, QueueStatus.OutOfQueue, { inParallel: true, retries: 1, signal })
  }
  const changes = findOwnAgents().map(search =>
    leave(search).catch(failure => logger.warn('Error during logout cleanup:', failure)),
  )
  await Promise.race([timeout, Promise.all(changes)])
}
