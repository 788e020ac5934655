/*
 * Declares the requests about integration agents and builds a function for each. A draft can be
 * checked for duplicates without an id; `createAgent` adds one if needed, and later requests put
 * the id in the path.
 */
import type { ApiTransport } from '../http/transport'
import { createRequestBuilders, type Id } from './route'

/** A connection that syncs data between a PBX and the software of a practice. */
export interface IntegrationAgent {
  agentId: string
  /** The practice software. */
  partner: string
  config?: IntegrationAgentConfig | null
  /** False while the connection is paused. */
  active?: boolean | null
  createdAt?: string | null
  updatedAt?: string | null
}

/**
 * Narrow a value before use, since it can be text, a switch or a list.
 */
export type IntegrationAgentConfig = Record<string, string | boolean | string[]>

interface AgentListQuery {
  companyId?: Id
  partner?: string
  active?: boolean
  limit?: number
  offset?: number
}

/**
 * `agentId` is optional here, but the route that creates an agent requires it.
 */
type AgentDraft = Pick<IntegrationAgent, 'partner' | 'config'> & { agentId?: string }

export interface IntegrationAgentRoutes {
  'GET /internal/v1/integration-agents/': { query: AgentListQuery; response: { agents?: IntegrationAgent[] } }
  'POST /internal/v1/integration-agents/': { body: AgentDraft & { agentId: string } }
  'POST /internal/v1/integration-agents/check/': { body: AgentDraft }
  'GET /internal/v1/integration-agents/{id}/': unknown
  'PATCH /internal/v1/integration-agents/{id}/': { body: object }
  'POST /internal/v1/integration-agents/{id}/sync/': unknown
  'POST /internal/v1/integration-agents/{id}/pause/': unknown
  'POST /internal/v1/integration-agents/{id}/resume/': unknown
}

export function createIntegrationAgentApi(transport: ApiTransport) {
  const { call, find, save, send } = createRequestBuilders<IntegrationAgentRoutes>(transport)
  return {
    listAgents: find('GET /internal/v1/integration-agents/'),
    getAgent: call('GET /internal/v1/integration-agents/{id}/'),
    // `agentId` follows the spread so that it replaces the draft's value, and `||` also replaces
    // an empty id. Without an id, each call generates a new UUID, so a repeated call doesn't reuse
    // the first one. The route declares no response type, so callers that need the id afterwards
    // should supply it themselves.
    createAgent: (draft: AgentDraft) =>
      send('POST /internal/v1/integration-agents/')({
        ...draft,
        agentId: draft.agentId || crypto.randomUUID(),
      }),
    checkAgentDuplicates: send('POST /internal/v1/integration-agents/check/'),
    updateAgent: save('PATCH /internal/v1/integration-agents/{id}/'),
    createSyncJob: call('POST /internal/v1/integration-agents/{id}/sync/'),
    pauseAgent: call('POST /internal/v1/integration-agents/{id}/pause/'),
    resumeAgent: call('POST /internal/v1/integration-agents/{id}/resume/'),
  }
}
