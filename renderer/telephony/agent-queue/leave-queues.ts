import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { changeAgentStatus } from './change-agent'
import { QueueStatus } from './queue-status'

/** The longest time by which a slow service may delay a sign-out. */
const TIMEOUT_MS = 3_000

const logger = createUserLogger('useLogoutCleanup')

/** Removes the user from the queues before a sign-out, so that no caller is sent to an absent agent. Never rejects. */
export async function leaveQueuesBeforeSignOut(): Promise<void> {
  const store = getDefaultStore()
  const { currentUserExtension: extension, pbx } = store.get(userSessionDataAtom)
  if (!extension || !pbx || !store.get(appSettingsAtom).callCenter.isEnabled) return
  const signal = AbortSignal.timeout(TIMEOUT_MS)
  // An earlier change, for which this one waits, may never get a response.
  const timeout = new Promise(resolve => signal.addEventListener('abort', resolve))
  const change = changeAgentStatus({ pbx, extension }, QueueStatus.OutOfQueue, { inParallel: true, signal })
  await Promise.race([timeout, change]).catch(failure => logger.warn('Error during logout cleanup:', failure))
}
