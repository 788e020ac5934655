import { CallDirection } from '@/core/formats/call-records'
import { type CallRecord, CallStatus } from '@/core/service/calls'
import { getTranscriptId } from '../calls/call-labels'

const UNSUITABLE_AUDIO_STATUSES = ['AUDIO_TOO_SHORT', 'AUDIO_TOO_LONG']
/** How often the app requests what the service still adds to a call. */
export const PENDING_POLL_INTERVAL_MS = 15_000
/** The time after a call in which its transcript may still arrive. */
const MAX_TRANSCRIPTION_DELAY_MS = 15 * 60_000

export function hasTranscript(call: CallRecord): boolean {
  return getTranscriptId(call) !== undefined || (call.transcription_status?.startsWith('COMPLETE') ?? false)
}

/** Returns whether the call has a transcript or may still get one. */
export function canHaveTranscript(call: CallRecord): boolean {
  return (
    hasTranscript(call) ||
    (!call.is_missed &&
      call.direction !== CallDirection.Internal &&
      // Calls with any other status contain no conversation.
      (call.status === CallStatus.Completed || call.status === CallStatus.InProgress) &&
      !UNSUITABLE_AUDIO_STATUSES.includes(call.transcription_status ?? ''))
  )
}

/**
 * Returns whether a missing transcript may still arrive. Doesn't check whether the call already has one. The time is
 * limited, since a transcription can end without a status.
 */
export function canTranscriptStillArrive({ ended_at, transcription_status }: CallRecord): boolean {
  if (transcription_status === 'FAILED') return false
  return !ended_at || Date.now() - Date.parse(ended_at) < MAX_TRANSCRIPTION_DELAY_MS
}

/** Returns whether the service is still going to update the call. */
export function isCallUpdatePending(call: CallRecord): boolean {
  if (!call.ended_at || call.transcription_status === 'IN_PROGRESS') return true
  if (!canTranscriptStillArrive(call)) return false
  if (call.is_missed) return !call.voicemail_id
  // The transcription of a call that has just ended may not have started yet.
  return !call.transcription_status && canHaveTranscript(call)
}

/** Returns how long the caller waited, in milliseconds, or undefined if the call wasn't answered. */
export function getAnswerDelayMs({
  is_missed,
  started_at,
  first_answered_at,
}: CallRecord): number | undefined {
  if (is_missed || !first_answered_at) return undefined
  return Math.max(0, Date.parse(first_answered_at) - Date.parse(started_at))
}
