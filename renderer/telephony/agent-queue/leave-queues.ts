import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { appSettingsAtom, changeAppSettings } from '@/core/settings/stored-settings'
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
  const { isEnabled, mayStillBeInQueue } = getDefaultStore().get(appSettingsAtom).callCenter
  if (!isEnabled && !mayStillBeInQueue) return
  const signal = AbortSignal.timeout(TIMEOUT_MS)
  // An earlier change, for which this one waits, may never get a response.
  const timeout = new Promise<boolean[]>(resolve => signal.addEventListener('abort', () => resolve([false])))
  const leave = async (search: Promise<Agent | undefined>) => {
    const agent = await search
    const options = { inParallel: true, retries: 1, signal }
    return agent ? changeAgentStatus(agent, QueueStatus.OutOfQueue, options) : true
  }
  const changes = findOwnAgents().map(search =>
    leave(search).catch(failure => {
      logger.warn('Error during logout cleanup:', failure)
      return false
    }),
  )
  const results = await Promise.race([timeout, Promise.all(changes)])
  changeAppSettings('callCenter', { mayStillBeInQueue: !results.every(Boolean) })
}
