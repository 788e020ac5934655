import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { changeAgentStatus } from './change-agent'
import { QueueStatus } from './queue-status'

/** Whoever signs out does not wait longer for a service that does not answer. */
const LONGEST_WAIT_MS = 3_000

const logger = createUserLogger('useLogoutCleanup')

/** Before a sign-out: no caller is to be led to an agent who has gone. Never fails. */
export async function leaveQueues(): Promise<void> {
  const store = getDefaultStore()
  const { currentUserExtension: extension, pbx } = store.get(userSessionDataAtom)
  if (!extension || !pbx || !store.get(appSettingsAtom).callCenter.isEnabled) return
  const signal = AbortSignal.timeout(LONGEST_WAIT_MS)
  // An earlier change may be the one that has no answer.
  const patience = new Promise(resolve => signal.addEventListener('abort', resolve))
  const change = changeAgentStatus({ pbx, extension }, QueueStatus.OutOfQueue, { atOnce: true, signal })
  await Promise.race([patience, change]).catch(failure =>
    logger.warn('Error during logout cleanup:', failure),
  )
}
