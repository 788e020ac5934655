import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ExtensionRoutes } from './extensions'
import { createOperations, type Id } from './route'

interface QueueQuery {
  pbx_uuid: string
  number: string
}

export interface QueueRoutes {
  'GET /app/v1/extensions/{id}/call-queues/agent/': { answer: { status: string } }
  'PUT /app/v1/extensions/{id}/call-queues/log-in/': unknown
  'PUT /app/v1/extensions/{id}/call-queues/log-out/': unknown
  'GET /app/v1/call-center-queues/members/': { query: QueueQuery }
  'GET /app/v1/call-center-queues/agents/': { query: QueueQuery }
  'GET /api/pbx/{pbx}/queues/{queue}/stats': { query: { minutes: number } }
  'POST /api/agents/{id}/login': unknown
  'POST /api/agents/{id}/logout': unknown
}

export function createQueues(transport: ApiTransport) {
  const { call } = createOperations<QueueRoutes>(transport)
  return {
    getQueueAgentStatus: call('GET /app/v1/extensions/{id}/call-queues/agent/'),
    putQueueLogin: call('PUT /app/v1/extensions/{id}/call-queues/log-in/'),
    putQueueLogout: call('PUT /app/v1/extensions/{id}/call-queues/log-out/'),
    ...createQueueDashboard(transport),
    postQueueDashboardAgentLogin: call('POST /api/agents/{id}/login'),
    postQueueDashboardAgentLogout: call('POST /api/agents/{id}/logout'),
  }
}

/** What the dashboard of the call queues reads. */
export function createQueueDashboard(transport: ApiTransport) {
  const { find } = createOperations<QueueRoutes & ExtensionRoutes>(transport)
  return {
    getQueueDashboardQueues: (pbxId: number, options?: RequestOptions) =>
      find('GET /app/v1/extensions/')({ pbx_id: pbxId, type: 'ExtensionCallQueue' }, options),
    getQueueDashboardCalls: (pbxUuid: string, number: string, options?: RequestOptions) =>
      find('GET /app/v1/call-center-queues/members/')({ pbx_uuid: pbxUuid, number }, options),
    getQueueDashboardAgents: (pbxUuid: string, number: string, options?: RequestOptions) =>
      find('GET /app/v1/call-center-queues/agents/')({ pbx_uuid: pbxUuid, number }, options),
    getQueueDashboardStats: (pbx: Id, queue: Id, minutes: number, options?: RequestOptions) =>
      find('GET /api/pbx/{pbx}/queues/{queue}/stats')(pbx, queue, { minutes }, options),
  }
}
