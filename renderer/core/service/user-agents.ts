import type { ApiTransport } from '../http/transport'
import { createOperations } from './route'

/** A person at an extension, as the call center's gateway knows them. */
export interface GatewayUserAgent {
  id: number | string
  user_id: number
  user_uuid: string
  user_first_name: string
  user_last_name: string
  extension_uuid: string
  /** The same, where it is given. */
  extension?: string
  /** None, or one whose id is all zeros, when the person chose none. */
  agent_status: GatewayAgentStatus | null
  /** Logged in to the extension's call queues. */
  logged_in: boolean
  created_at: string
  /** When the person's state changed last; the gateway may omit it. */
  updated_at?: string | null
}

/** A status that the PBX's administrators made, such as "Lunch". */
export interface GatewayAgentStatus {
  id: number | string
  name: string
  description?: string | null
  availability: string
  pbx_id?: number
}

/** A change of somebody's state, as the gateway keeps it. */
export interface GatewayAgentEvent {
  id: number | string
  event_type?: string
  /** The name of the custom status. */
  agent_status?: string | null
  agent_availability?: string | null
  extension_uuid?: string | null
  user_id: number
  user_uuid: string
  /** Nobody, when the system has made the change. */
  initiated_by_user_uuid?: string | null
  initiated_by_name?: string | null
  created_at: string
  /** In the queues after the change. */
  logged_in?: boolean
}

/** How the gateway answers with a list. */
export interface GatewayPage<Item> {
  items: Item[]
  total: number
  /** What was asked for unless given, like the offset. */
  limit?: number
  offset?: number
}

export interface GatewayListQuery {
  limit?: number
  offset?: number
}

export type AgentStatusInput = Pick<GatewayAgentStatus, 'name' | 'availability'> & { description: string }

interface EventLogQuery extends GatewayListQuery {
  user_uuid?: string | undefined
  since?: string | undefined
  until?: string | undefined
}

export interface UserAgentRoutes {
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses': {
    query: GatewayListQuery
    answer: GatewayPage<GatewayAgentStatus>
  }
  'POST /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses': {
    body: AgentStatusInput
    answer: GatewayAgentStatus
  }
  'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}': {
    body: Partial<AgentStatusInput>
    answer: GatewayAgentStatus
  }
  'DELETE /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}': unknown
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents': {
    query: GatewayListQuery
    answer: GatewayPage<GatewayUserAgent>
  }
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': {
    answer: GatewayUserAgent
  }
  'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': {
    body: { agent_status_id: string | null; logged_in: boolean }
    answer: GatewayUserAgent
  }
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/event-logs': {
    query: EventLogQuery
    answer: GatewayPage<GatewayAgentEvent>
  }
}

/** Over the gateway's own transport. */
export function createUserAgents(transport: ApiTransport) {
  const { call, find, send } = createOperations<UserAgentRoutes>(transport)
  return {
    listAgentStatuses: find('GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses'),
    createAgentStatus: send('POST /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses'),
    patchAgentStatus: send('PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}'),
    deleteAgentStatus: call('DELETE /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}'),
    listUserAgents: find('GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents'),
    getUserAgent: call('GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}'),
    patchUserAgent: send('PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}'),
    listEventLogs: find('GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/event-logs'),
  }
}
