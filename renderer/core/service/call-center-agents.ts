import type { ApiTransport } from '@/core/http/transport'
import { createRequestBuilders } from './route'

/** A user with their extension and agent status, as the gateway returns them. */
export interface CallCenterAgentRecord {
  id: number | string
  user_id: number
  user_uuid: string
  user_first_name: string
  user_last_name: string
  extension_uuid: string
  /** Same value as `extension_uuid`, if present. */
  extension?: string
  /** Null, or a status whose id is all zeros, if the user selected none. */
  agent_status: CustomStatusRecord | null
  /** Whether the user is logged in to the call queues of the extension. */
  logged_in: boolean
  created_at: string
  /** The time of the last status change. The gateway may omit it. */
  updated_at?: string | null
}

/** A custom status that administrators created, such as "Lunch". */
export interface CustomStatusRecord {
  id: number | string
  name: string
  description?: string | null
  availability: string
  pbx_id?: number
}

/** An entry of the event log: a change of an agent's status. */
export interface AgentStatusChangeRecord {
  id: number | string
  event_type?: string
  /** The name of the custom status. */
  agent_status?: string | null
  agent_availability?: string | null
  extension_uuid?: string | null
  user_id: number
  user_uuid: string
  /** Null if the system made the change. */
  initiated_by_user_uuid?: string | null
  initiated_by_name?: string | null
  created_at: string
  /** Whether the agent was logged in to the queues after the change. */
  logged_in?: boolean
}

/** A page of a list on the gateway. */
export interface GatewayListPage<Item> {
  items: Item[]
  total: number
  /** `limit` and `offset` are missing if they equal the requested values. */
  limit?: number
  offset?: number
}

export interface GatewayListQueryParams {
  limit?: number
  offset?: number
}

export type CustomStatusFields = Pick<CustomStatusRecord, 'name' | 'availability'> & { description: string }

interface EventLogQuery extends GatewayListQueryParams {
  user_uuid?: string | undefined
  since?: string | undefined
  until?: string | undefined
}

export interface CallCenterAgentRoutes {
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses': {
    query: GatewayListQueryParams
    response: GatewayListPage<CustomStatusRecord>
  }
  'POST /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses': {
    body: CustomStatusFields
    response: CustomStatusRecord
  }
  'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}': {
    body: Partial<CustomStatusFields>
    response: CustomStatusRecord
  }
  'DELETE /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}': unknown
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents': {
    query: GatewayListQueryParams
    response: GatewayListPage<CallCenterAgentRecord>
  }
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': {
    response: CallCenterAgentRecord
  }
  'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': {
    body: { agent_status_id: string | null; logged_in: boolean }
    response: CallCenterAgentRecord
  }
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/event-logs': {
    query: EventLogQuery
    response: GatewayListPage<AgentStatusChangeRecord>
  }
}

/** `transport` must be that of the gateway. */
export function createCallCenterAgentApi(transport: ApiTransport) {
  const { call, find, remove, send } = createRequestBuilders<CallCenterAgentRoutes>(transport)
  return {
    listAgentStatuses: find('GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses'),
    createAgentStatus: send('POST /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses'),
    patchAgentStatus: send('PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}'),
    deleteAgentStatus: remove('DELETE /call-center-user-agents/v1/pbxes/{pbx_uuid}/agent-statuses/{uuid}'),
    listUserAgents: find('GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents'),
    getUserAgent: call('GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}'),
    patchUserAgent: send('PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}'),
    listEventLogs: find('GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/event-logs'),
  }
}
