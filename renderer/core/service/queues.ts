import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ExtensionRoutes } from './extensions'
import { createOperations, type Id } from './route'

interface QueueQuery {
  pbx_uuid: string
  number: string
}

/** Somebody who waits in a queue, or has just done so. */
export interface QueueCaller {
  uuid: string
  /** `Trying`, `Waiting`, `Answered`, `Abandoned` … */
  state?: string
  /** The seconds in the queue. */
  score: number
  callerNumber?: string
  /** What the caller's own line tells of itself. */
  cidNumber?: string
  cidName?: string
}

/** An agent as one of their queues knows them; times in seconds since 1970, 0 for never. */
export interface QueueAgent {
  /** `<uuid of the line>@<domain>` */
  agent: string
  name: string
  extension: string
  /** `idle`, `waiting`, `receiving`, `in_a_queue_call` … */
  state: string
  /** `available`, `on_break` … */
  status: string
  lastStatusChange?: number
  talkTime?: number
  callsAnswered?: number
  noAnswerCount?: number
  lastOfferedCall?: number
  /** Stands for everything that state and status say. */
  _customDisplayStatus?: string
}

/** What became of the callers of a queue. */
export interface QueueSummary {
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

/** An answer without a list has nobody for it. */
export interface QueueRoutes {
  'GET /app/v1/extensions/{id}/call-queues/agent/': { answer: { status: string } }
  'PUT /app/v1/extensions/{id}/call-queues/log-in/': unknown
  'PUT /app/v1/extensions/{id}/call-queues/log-out/': unknown
  'GET /app/v1/call-center-queues/members/': { query: QueueQuery; answer: { calls?: QueueCaller[] } }
  'GET /app/v1/call-center-queues/agents/': {
    query: QueueQuery
    answer: { activeAgents?: QueueAgent[]; inactiveAgents?: QueueAgent[] }
  }
  'GET /app/v1/reporting/queue/summary/': { query: QueueSummaryQuery; answer: { data: QueueSummary } }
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
  const { find, list } = createOperations<QueueRoutes & ExtensionRoutes>(transport)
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
