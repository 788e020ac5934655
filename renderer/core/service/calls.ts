import type { CallDirection } from '../formats/call-records'
import type { ApiTransport, RequestOptions } from '../http/transport'
import type { CallTranscriptReport } from './call-transcripts'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'
import type { VoipProfileType } from './voip-profiles'

export const CallStatus = {
  InProgress: 'in-progress',
  Completed: 'completed',
  Failed: 'failed',
  Canceled: 'canceled',
  Busy: 'busy',
} as const
export type CallStatus = (typeof CallStatus)[keyof typeof CallStatus]

/** The caller or the called party. Any field may be missing. */
export interface CallParty {
  user?: { id: number; name: string } | null
  extension?: { id: number; number: string; name: string } | null
  phone_number?: { id?: number; number: string; name?: string | null } | null
  caller_id?: string | null
  formatted?: string | null
  cnam_location?: string | null
  location?: { name: string } | null
  voip_profile?: { subject_type: VoipProfileType } | null
}

/** A call in the call history. */
export interface CallRecord {
  id: number
  pbx: { id: number }
  direction: CallDirection
  status: CallStatus
  started_at: string
  /** Missing while the call is in progress. */
  ended_at?: string | null
  created_at: string
  updated_at: string
  first_answered_at?: string | null
  duration_in_seconds: number
  is_missed: boolean
  voicemail_id?: number | null
  /** A signed URL that expires. */
  recording_url?: string | null
  transcript?: { id: number } | null
  transcript_id?: number | null
  /** `COMPLETED`, `IN_PROGRESS`, `AUDIO_TOO_LONG` or another value. */
  transcription_status?: string | null
  call_sentiment?: { customer_overall_score?: number | null } | null
  /** The steps that the call took through the PBX. */
  call_flow_entries?: { label: string; value: string }[] | null
  from: CallParty
  to: CallParty
}

/** A missed call with its follow-up. */
export interface MissedCallRecord extends CallRecord {
  missed_call_return_status?: string | null
  missed_call_tracking?: Partial<FollowUp> | null
}

interface FollowUp {
  follow_up_status: string | null
  /** The id of the user who follows up the call. */
  follow_up_user: number | null
  follow_up_time_utc: string | null
}

/** Filters of the list of missed calls. */
export interface MissedCallsQueryParams extends ListQueryParams {
  pbx_ids: number | number[]
  /** `voicemail`, `abandoned` */
  missed_type?: string[] | undefined
  missed_call_return_status?: string[] | undefined
  follow_up_users?: number[] | undefined
  /** The called phone numbers of the PBX, in national digits such as `2025550101`. */
  to_formatted?: string[] | undefined
  started_after?: Date | undefined
  started_before?: Date | undefined
}

/** Filters of the list of calls. */
export interface CallsQueryParams extends ListQueryParams {
  pbx_ids: number | number[]
  types?: 'standard'[] | undefined
  has_transcript?: boolean | undefined
  directions?: string[] | undefined
  statuses?: string[] | undefined
  duration_in_seconds_gte?: number | undefined
  duration_in_seconds_lt?: number | undefined
  has_voicemail?: boolean | undefined
  is_missed?: boolean | undefined
  is_externally_transferred?: boolean | undefined
  related_user_ids?: number[] | undefined
  voip_profile_ids?: number[] | undefined
  office_overall_sentiment_score?: string[] | undefined
  customer_overall_sentiment_score?: string[] | undefined
  started_after?: Date | undefined
  started_before?: Date | undefined
}

export interface CallsExportFilters {
  /** ISO 8601 */
  startDate: string
  endDate: string
  pbxIds: number[]
  direction?: CallDirection | undefined
  answered?: boolean | undefined
  hasVoicemail?: boolean | undefined
}

/** A CSV export that the service creates in the background. */
export interface CallsExportJob {
  job_id: string
  /** `pending`, `processing`, `completed` or `failed`. Newer releases of the service may add values. */
  status: string
  row_count?: number | null
  download_url?: string | null
  file_name?: string | null
}

export interface CallRoutes {
  'GET /calls/': { query: CallsQueryParams; response: Page<CallRecord> }
  'GET /calls/{id}/': { response: CallRecord }
  /** `uuid` is that of any leg of the call. The status is "in-progress" until the call ends. */
  'GET /app/v1/calls/{uuid}/': { response: { status: string } }
  'GET /app/v1/missed-calls/': { query: MissedCallsQueryParams; response: Page<MissedCallRecord> }
  'POST /app/v1/missed-calls/': { body: FollowUp & { call_id: number; pbx: number } }
  'GET /call-logs/': { query: { pbx_id: number; limit: number } }
  'GET /call-logs/{id}/': unknown
  'POST /app/v1/extensions/{extensionId}/click-to-call/': {
    body: { phone_number: string; auto_answer: boolean }
  }
  'POST /app/v1/reporting/calls/export/': {
    body: { filters: CallsExportFilters }
    response: { job_id: string }
  }
  'GET /app/v1/reporting/calls/export/status/': { query: { job_id: string }; response: CallsExportJob }
  'GET /call-transcripts/': { query: { pbx_id: number; call_id: Id }; response: Page<{ id: number }> }
  'GET /call-transcripts/{id}/': { response: { data: CallTranscriptReport | null } }
}

/** Adds empty parties to a call that lacks them. */
export function addEmptyCallParties<Call extends CallRecord>(call: Call): Call {
  return { ...call, from: call.from ?? {}, to: call.to ?? {} }
}

export function createCallApi(transport: ApiTransport) {
  const { call, find, list, send } = createRequestBuilders<CallRoutes>(transport)
  const getCalls = list('GET /calls/', { complete: addEmptyCallParties })
  return {
    getCalls,
    getCall: call('GET /calls/{id}/', { complete: addEmptyCallParties }),
    getMissedCalls: list('GET /app/v1/missed-calls/', { complete: addEmptyCallParties }),
    updateMissedCall: send('POST /app/v1/missed-calls/'),
    getRecentCalls: (pbxId: number) => find('GET /call-logs/')({ pbx_id: pbxId, limit: 100 }),
    getCall_Legacy: call('GET /call-logs/{id}/'),

    postClickToCall: (extensionId: Id, phoneNumber: string, autoAnswer: boolean) =>
      send('POST /app/v1/extensions/{extensionId}/click-to-call/')(extensionId, {
        phone_number: phoneNumber,
        auto_answer: autoAnswer,
      }),

    startCallsExport: (filters: CallsExportFilters) =>
      send('POST /app/v1/reporting/calls/export/')({ filters }),
    getCallsExportStatus: (jobId: string) =>
      find('GET /app/v1/reporting/calls/export/status/')({ job_id: jobId }),

    findCallTranscriptByCallId: (pbxId: number, callId: Id, options?: RequestOptions) =>
      list('GET /call-transcripts/')({ pbx_id: pbxId, call_id: callId }, options),
    getCallTranscript: call('GET /call-transcripts/{id}/'),
    getTranscribedCallList: (pbxId: number, limit = 250, options?: RequestOptions) =>
      getCalls({ pbx_ids: pbxId, has_transcript: true, ordering: '-started_at', limit }, options),
  }
}
