import type { ApiTransport } from '../http/transport'
import type { ListQuery } from './paging'
import { createPrefixedClient } from './prefixed-client'
import { createOperations } from './route'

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
    query: ListQuery & { 'vantri-pbx-id': number }
    answer: { results: AiAgent[] }
  }
}

export function createAiConfiguration(transport: ApiTransport) {
  const { list } = createOperations<AiConfigurationRoutes>(transport)
  return {
    ...createPrefixedClient(transport, '/app/v1/ai-configuration'),
    getAgents: list('GET /app/v1/ai-configuration/agents'),
  }
}
