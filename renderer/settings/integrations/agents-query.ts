import { queryOptions } from '@tanstack/react-query'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { IntegrationAgent } from '@/core/service/integration-agents'
import { getApiFamilies } from '@/core/session/use-api'
import { type AgentType, findAgentType } from './agent-types'

/** As much as the page is to know of an agent. */
export interface ShownAgent extends Omit<IntegrationAgent, 'config' | 'partner'> {
  partner: string
  type: AgentType
  /** The values of the type's fields, in their order. */
  values: string[]
}

const SECRET_MASK = '••••••••'

/** The agents of known software. Their secrets go no further than here. */
export function integrationAgentsQuery(pbxId: number) {
  return queryOptions({
    queryKey: ['integrationAgents', pbxId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().integrationAgents.listAgents({}, { signal })).agents.flatMap(
        toShown,
      ),
    retry: false,
    // Whoever comes back from letting an agent in sees it at work.
    staleTime: 0,
  })
}

function toShown({ config, ...agent }: IntegrationAgent): ShownAgent[] {
  const type = findAgentType(agent.partner)
  if (!type) return []
  const values = type.fields.map(({ key, isSecret }) => {
    const value = String(config?.[key] ?? '')
    return isSecret && value ? SECRET_MASK : value
  })
  return [{ ...agent, type, values }]
}
