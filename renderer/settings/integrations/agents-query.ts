import { queryOptions } from '@tanstack/react-query'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { IntegrationAgent } from '@/core/service/integration-agents'
import { getApiFamilies } from '@/core/session/use-api'
import { findIntegrationAgentDefinition, type IntegrationAgentDefinition } from './agent-types'

/** The data of an agent that the page may show. */
export interface MaskedIntegrationAgent extends Omit<IntegrationAgent, 'config' | 'partner'> {
  partner: string
  type: IntegrationAgentDefinition
  /** The values of the type's fields, in the same order. */
  values: string[]
}

const SECRET_MASK = '••••••••'

/**
 * Creates the query for the agents that connect the PBX to practice software. Agents of unknown software are left out,
 * and secrets are masked before the data is cached.
 */
export function integrationAgentsQuery(pbxId: number) {
  return queryOptions({
    queryKey: ['integrationAgents', pbxId],
    queryFn: async ({ signal }) => {
      const response = await getApiFamilies().integrationAgents.listAgents({}, { signal })
      return (unwrapResponse(response).agents ?? []).flatMap(toVisibleAgents)
    },
    retry: false,
    // Users who return from authorizing an agent expect to see its new state.
    staleTime: 0,
  })
}

function toVisibleAgents({ config, ...agent }: IntegrationAgent): MaskedIntegrationAgent[] {
  const type = findIntegrationAgentDefinition(agent.partner)
  if (!type) return []
  const values = type.fields.map(({ key, isSecret }) => {
    const value = String(config?.[key] ?? '')
    return isSecret && value ? SECRET_MASK : value
  })
  return [{ ...agent, type, values }]
}
