import type { CallDirection } from '../formats/call-records'
import type { ApiTransport, RequestOptions } from '../http/transport'
import type { Page } from './paging'
import { createOperations, type Id } from './route'

interface CallRecord {
  id: number
  direction: CallDirection
}

export interface CallRoutes {
  'GET /calls/': { query: object; answer: Page<CallRecord> }
  'GET /calls/{id}/': { answer: CallRecord }
  /** By the uuid of one of its legs; the status is "in-progress" while the call lasts. */
  'GET /app/v1/calls/{uuid}/': { answer: { status: string } }
  'GET /app/v1/missed-calls/': { query: object }
  'POST /app/v1/missed-calls/': { body: object }
  'GET /call-logs/': { query: { pbx_id: number; limit: number } }
  'GET /call-logs/{id}/': unknown
  'POST /app/v1/extensions/{extensionId}/click-to-call/': {
    body: { phone_number: string; auto_answer: boolean }
  }
  'POST /app/v1/reporting/calls/export/': { body: { filters: object } }
  'GET /app/v1/reporting/calls/export/status/': { query: { job_id: string } }
  'GET /call-transcripts/': { query: { pbx_id: number; call_id: Id } }
  'GET /call-transcripts/{id}/': unknown
}

export function createCalls(transport: ApiTransport) {
  const { call, find, send } = createOperations<CallRoutes>(transport)
  const getCalls = find('GET /calls/')
  return {
    getCalls,
    getCall: call('GET /calls/{id}/'),
    getMissedCalls: find('GET /app/v1/missed-calls/'),
    updateMissedCall: send('POST /app/v1/missed-calls/'),
    getRecentCalls: (pbxId: number) => find('GET /call-logs/')({ pbx_id: pbxId, limit: 100 }),
    getCall_Legacy: call('GET /call-logs/{id}/'),

    postClickToCall: (extensionId: Id, phoneNumber: string, autoAnswer: boolean) =>
      send('POST /app/v1/extensions/{extensionId}/click-to-call/')(extensionId, {
        phone_number: phoneNumber,
        auto_answer: autoAnswer,
      }),

    startCallsExport: (filters: object) => send('POST /app/v1/reporting/calls/export/')({ filters }),
    getCallsExportStatus: (jobId: string) =>
      find('GET /app/v1/reporting/calls/export/status/')({ job_id: jobId }),

    findCallTranscriptByCallId: (pbxId: number, callId: Id) =>
      find('GET /call-transcripts/')({ pbx_id: pbxId, call_id: callId }),
    getCallTranscript: call('GET /call-transcripts/{id}/'),
    getTranscribedCallList: (pbxId: number, limit = 250, options?: RequestOptions) =>
      getCalls({ pbx_ids: pbxId, has_transcript: true, ordering: '-started_at', limit }, options),
  }
}
