// What can be expected of a call: an answer, a transcript.
import { CallDirection } from '@/core/formats/call-records'
import { type CallRecord, CallStatus } from '@/core/service/calls'
import { getTranscriptId } from '../calls/call-words'

const UNFIT_FOR_TRANSCRIPTION = ['AUDIO_TOO_SHORT', 'AUDIO_TOO_LONG']
/** How long after a call its transcript may still come. */
const TRANSCRIBED_WITHIN_MS = 15 * 60_000

export function hasTranscript(call: CallRecord): boolean {
  return getTranscriptId(call) !== undefined || (call.transcription_status?.startsWith('COMPLETE') ?? false)
}

/** It has been written down, or may still be. */
export function canHaveTranscript(call: CallRecord): boolean {
  return (
    hasTranscript(call) ||
    (!call.is_missed &&
      call.direction !== CallDirection.Internal &&
      // Nobody spoke in the others.
      (call.status === CallStatus.Completed || call.status === CallStatus.InProgress) &&
      !UNFIT_FOR_TRANSCRIPTION.includes(call.transcription_status ?? ''))
  )
}

/** Whether the transcript may still come: a transcription can also end without saying so. */
export function isTranscriptPending({ ended_at, transcription_status }: CallRecord): boolean {
  if (transcription_status === 'FAILED') return false
  return !ended_at || Date.now() - Date.parse(ended_at) < TRANSCRIBED_WITHIN_MS
}

/** Its record is about to change by itself. */
export function isUnfinished(call: CallRecord): boolean {
  if (!call.ended_at || call.transcription_status === 'IN_PROGRESS') return true
  // The transcription hasn't started yet.
  return isTranscriptPending(call) && !call.transcription_status && canHaveTranscript(call)
}

/** How long the caller waited, in milliseconds; nothing where nobody answered. */
export function getAnswerDelay({ is_missed, started_at, first_answered_at }: CallRecord): number | undefined {
  if (is_missed || !first_answered_at) return undefined
  return Math.max(0, Date.parse(first_answered_at) - Date.parse(started_at))
}
