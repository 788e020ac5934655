import type { ApiTransport } from '../http/transport'
import type { ListQueryParams } from './pagination'
import { createPrefixedClient } from './prefixed-client'
import { createRequestBuilders } from './route'

/** An AI assistant that answers calls. */
interface AiAgent {
  id: string
  agentName: string
  title: string
  /** Set if the agent has its own phone number, instead of being called from a switchboard. */
  signalsAiPhoneNumber?: string | boolean | null
}

export interface AiConfigurationRoutes {
  'GET /app/v1/ai-configuration/agents': {
    query: ListQueryParams & { 'vantri-pbx-id': number }
    response: { results: AiAgent[] }
  }
}

export function createAiConfigurationApi(transport: ApiTransport) {
  const { list } = createRequestBuilders<AiConfigurationRoutes>(transport)
  return {
    ...createPrefixedClient(transport, '/app/v1/ai-configuration'),
    getAgents: list('GET /app/v1/ai-configuration/agents'),
  }
}
