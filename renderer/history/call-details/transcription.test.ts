import { expect, it } from 'vitest'
import { CallDirection } from '@/core/formats/call-records'
import { type CallRecord, CallStatus } from '@/core/service/calls'
import { canHaveTranscript, canTranscriptStillArrive, isCallUpdatePending } from './transcription'

const CALL: CallRecord = {
  id: 5,
  pbx: { id: 7 },
  direction: CallDirection.Inbound,
  status: CallStatus.Completed,
  started_at: '',
  created_at: '',
  updated_at: '',
  duration_in_seconds: 60,
  is_missed: false,
  from: {},
  to: {},
}

it.each<[string, Partial<CallRecord>, boolean]>([
  ['a call that was just answered', {}, true],
  ['a call in progress', { status: CallStatus.InProgress }, true],
  ['a call between colleagues', { direction: CallDirection.Internal }, false],
  [
    'a call between colleagues with a transcript',
    { direction: CallDirection.Internal, transcript: { id: 3 } },
    true,
  ],
  ['a missed call', { is_missed: true }, false],
  [
    'a missed call with a transcribed voicemail',
    { is_missed: true, transcription_status: 'COMPLETED' },
    true,
  ],
  ['a call that was too long', { transcription_status: 'AUDIO_TOO_LONG' }, false],
  ['a busy line', { direction: CallDirection.Outbound, status: CallStatus.Busy }, false],
])('decides whether %s can have a transcript', (_what, call, isExpected) => {
  expect(canHaveTranscript({ ...CALL, ...call })).toBe(isExpected)
})

it.each<[string, Partial<CallRecord>, boolean]>([
  ['is in progress', {}, true],
  ['ended a moment ago', { ended_at: minutesAgo(1) }, true],
  ['ended long ago', { ended_at: minutesAgo(60) }, false],
  ['is being transcribed', { ended_at: minutesAgo(60), transcription_status: 'IN_PROGRESS' }, true],
  ['has been transcribed', { ended_at: minutesAgo(1), transcription_status: 'COMPLETED' }, false],
  ['was missed a moment ago', { ended_at: minutesAgo(1), is_missed: true }, true],
  ['was missed long ago', { ended_at: minutesAgo(60), is_missed: true }, false],
  ['has a voicemail', { ended_at: minutesAgo(1), is_missed: true, voicemail_id: 9 }, false],
])('decides whether to keep refetching a call that %s', (_what, call, isExpected) => {
  expect(isCallUpdatePending({ ...CALL, ...call })).toBe(isExpected)
})

it.each<[string, Partial<CallRecord>, boolean]>([
  ['is in progress', {}, true],
  ['ended a moment ago', { ended_at: minutesAgo(1) }, true],
  ['ended long ago', { ended_at: minutesAgo(60), transcription_status: 'IN_PROGRESS' }, false],
  ['could not be transcribed', { ended_at: minutesAgo(1), transcription_status: 'FAILED' }, false],
])('decides whether a transcript is pending for a call that %s', (_what, call, isExpected) => {
  expect(canTranscriptStillArrive({ ...CALL, ...call })).toBe(isExpected)
})

function minutesAgo(minutes: number): string {
  return new Date(Date.now() - minutes * 60_000).toISOString()
}
