import { getDefaultStore } from 'jotai'
import { createOperations } from '@/core/service/route'
import type { UserAgentRoutes } from '@/core/service/user-agents'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { getApiFamilies } from '@/core/session/use-api'
import { createUserLogger } from '@/core/session/use-logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appSettingsAtom } from '@/core/settings/stored-settings'

/** Whoever signs out does not wait longer for a service that does not answer. */
const LONGEST_WAIT_MS = 3_000

const logger = createUserLogger('useLogoutCleanup')

/** Before a sign-out: no caller is to be led to an agent who has gone. Never fails. */
export async function leaveQueues(): Promise<void> {
  const store = getDefaultStore()
  const { currentUserExtension: extension, pbx } = store.get(userSessionDataAtom)
  if (!extension || !store.get(appSettingsAtom).callCenter.isEnabled) return
  const options = { signal: AbortSignal.timeout(LONGEST_WAIT_MS) }
  const changeUserAgent = createOperations<UserAgentRoutes>(getGatewayTransport()).send(
    'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}',
  )
  const answers = await Promise.all([
    getApiFamilies().queues.putQueueLogout(extension.id, options),
    pbx && changeUserAgent(pbx.uuid, extension.uuid, { agent_status_id: null, logged_in: false }, options),
  ])
  for (const answer of answers) {
    if (answer && !answer.ok) logger.warn('Error during logout cleanup:', { status: answer.status })
  }
}
