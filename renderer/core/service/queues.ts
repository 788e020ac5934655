import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ExtensionRoutes } from './extensions'
import { createRequestBuilders, type Id } from './route'

interface QueueQuery {
  pbx_uuid: string
  number: string
}

/** A caller who is waiting in a queue, or has just left it. */
export interface QueueCaller {
  uuid: string
  /** `Trying`, `Waiting`, `Answered`, `Abandoned` … */
  state?: string
  /** The time in the queue, in seconds. */
  score: number
  callerNumber?: string
  /** The caller ID that the caller's line sends. */
  cidNumber?: string
  cidName?: string
}

/** An agent of a queue. Points in time are in seconds since 1970, 0 means never. */
export interface QueueAgent {
  /** `<uuid of the line>@<domain>` */
  agent: string
  name: string
  extension: string
  /** `idle`, `waiting`, `receiving`, `in_a_queue_call` … */
  state: string
  /** `available`, `on_break` … */
  status: string
  lastStatusChange?: number | null
  talkTime?: number
  callsAnswered?: number
  noAnswerCount?: number
  lastOfferedCall?: number | null
  /** Shown instead of `state` and `status`. */
  _customDisplayStatus?: string
}

/** Statistics about the callers of a queue. */
export interface QueueStatistics {
  total_calls?: number
  total_answered: number
  total_canceled: number
  avg_wait_seconds: number
  max_wait_seconds: number
  avg_cancel_seconds: number
  max_cancel_seconds: number
}

interface QueueSummaryQuery {
  start: string
  end: string
  pbxes: string
  queue: string
}

/** A list that is missing in a response is empty. */
export interface QueueRoutes {
  'GET /app/v1/extensions/{id}/call-queues/agent/': { response: { status: string } }
  'PUT /app/v1/extensions/{id}/call-queues/log-in/': unknown
  'PUT /app/v1/extensions/{id}/call-queues/log-out/': unknown
  'GET /app/v1/call-center-queues/members/': { query: QueueQuery; response: { calls?: QueueCaller[] } }
  'GET /app/v1/call-center-queues/agents/': {
    query: QueueQuery
    response: { activeAgents?: QueueAgent[]; inactiveAgents?: QueueAgent[] }
  }
  'GET /app/v1/reporting/queue/summary/': { query: QueueSummaryQuery; response: { data: QueueStatistics } }
  'GET /api/pbx/{pbx}/queues/{queue}/stats': { query: { minutes: number } }
  'POST /api/agents/{id}/login': unknown
  'POST /api/agents/{id}/logout': unknown
}

export function createQueueApi(transport: ApiTransport) {
  const { call } = createRequestBuilders<QueueRoutes>(transport)
  return {
    getQueueAgentStatus: call('GET /app/v1/extensions/{id}/call-queues/agent/'),
    putQueueLogin: call('PUT /app/v1/extensions/{id}/call-queues/log-in/'),
    putQueueLogout: call('PUT /app/v1/extensions/{id}/call-queues/log-out/'),
    ...createQueueDashboardApi(transport),
    postQueueDashboardAgentLogin: call('POST /api/agents/{id}/login'),
    postQueueDashboardAgentLogout: call('POST /api/agents/{id}/logout'),
  }
}

/** Creates the requests of the call queue dashboard. */
export function createQueueDashboardApi(transport: ApiTransport) {
  const { find, list } = createRequestBuilders<QueueRoutes & ExtensionRoutes>(transport)
  return {
    getQueueDashboardQueues: (pbxId: number, options?: RequestOptions) =>
      list('GET /app/v1/extensions/')({ pbx_id: pbxId, type: 'ExtensionCallQueue' }, options),
    getQueueDashboardCalls: (pbxUuid: string, number: string, options?: RequestOptions) =>
      find('GET /app/v1/call-center-queues/members/')({ pbx_uuid: pbxUuid, number }, options),
    getQueueDashboardAgents: (pbxUuid: string, number: string, options?: RequestOptions) =>
      find('GET /app/v1/call-center-queues/agents/')({ pbx_uuid: pbxUuid, number }, options),
    getQueueMetrics: find('GET /app/v1/reporting/queue/summary/'),
    getQueueDashboardStats: (pbx: Id, queue: Id, minutes: number, options?: RequestOptions) =>
      find('GET /api/pbx/{pbx}/queues/{queue}/stats')(pbx, queue, { minutes }, options),
  }
}
