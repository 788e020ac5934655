import { getDefaultStore } from 'jotai'
import { isForbiddenOrNotFoundError } from '@/core/cache/failures'
import { retry } from '@/core/http/retry'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { fetchOwnExtensions } from '@/core/session/session-queries'
import { getApiFamilies } from '@/core/session/use-api'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import type { Agent } from './queue-status'

/**
 * Finds the user as an agent of each PBX on which they have selected a line. A promise resolves to undefined if the PBX
 * has no agent statuses, because the app has no button to join a queue again there, or if the line now belongs to a
 * colleague.
 */
export function findOwnAgents(): Promise<Agent | undefined>[] {
  const { pbx, agentStatusesEnabled, currentUserExtensions = {} } = getDefaultStore().get(userSessionDataAtom)
  return Object.entries(currentUserExtensions).map(async ([id, extension]) => {
    const pbxId = Number(id)
    if (pbxId === pbx?.id) return agentStatusesEnabled ? { pbx, extension } : undefined
    return retry(() => fetchAgent(pbxId, extension.id))
  })
}

async function fetchAgent(pbxId: number, extensionId: number): Promise<Agent | undefined> {
  const api = getApiFamilies()
  try {
    const [response, extensions] = await Promise.all([
      api.pbxes.getPbx(pbxId),
      fetchOwnExtensions(api, pbxId),
    ])
    const pbx = unwrapResponse(response)
    const extension = extensions.find(({ id }) => id === extensionId)
    return extension && pbx.features?.agent_statuses ? { pbx, extension } : undefined
  } catch (error) {
    // An administrator has removed the user from this PBX.
    if (isForbiddenOrNotFoundError(error)) return undefined
    throw error
  }
}
