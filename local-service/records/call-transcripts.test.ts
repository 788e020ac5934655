import { afterEach, beforeEach, expect, it } from 'vitest'
import type { CallRecord } from '@/core/service/calls'
import { SPEAKER_TONE_HERTZ } from '../conversations/recording'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const SAMPLES_A_SECOND = 8000
const HEADER_BYTES = 44

/** Measures the frequency by counting the changes of sign. In µ-law, the first bit of a positive sample is 1. */
function measureHertz(sound: Buffer): number {
  const isAbove = (index: number) => ((sound[index] ?? 0) & 0x80) !== 0
  const rises = sound.filter((_, index) => index > 0 && isAbove(index) && !isAbove(index - 1)).length
  return (rises * SAMPLES_A_SECOND) / sound.length
}

it('creates transcripts whose turns match the recording', async () => {
  const { results } = await sendRequestAs(
    service,
    'anna',
    'GET',
    '/calls/?pbx_ids=7&has_transcript=true&ordering=-started_at&limit=20',
  )
  const longest: CallRecord = results.toSorted(
    (one: CallRecord, other: CallRecord) => other.duration_in_seconds - one.duration_in_seconds,
  )[0]
  const found = await sendRequestAs(
    service,
    'anna',
    'GET',
    `/call-transcripts/?pbx_id=7&call_id=${longest.id}`,
  )
  const { data } = await sendRequestAs(service, 'anna', 'GET', `/call-transcripts/${found.results[0].id}/`)
  expect(data.Transcript.length).toBeGreaterThanOrEqual(600)
  expect(await sendRequestAs(service, 'otto', 'GET', `/call-transcripts/${found.results[0].id}/`)).toBe(404)

  for (const { ParticipantRole, BeginOffsetMillis } of data.Transcript.slice(-2)) {
    const from = HEADER_BYTES + (BeginOffsetMillis * SAMPLES_A_SECOND) / 1000
    const part = await fetch(longest.recording_url ?? '', {
      headers: { Range: `bytes=${from}-${from + SAMPLES_A_SECOND - 1}` },
    })
    expect(part.status).toBe(206)
    const hertz = measureHertz(Buffer.from(await part.arrayBuffer()))
    expect(hertz).toBeCloseTo(SPEAKER_TONE_HERTZ[ParticipantRole as keyof typeof SPEAKER_TONE_HERTZ], -1)
  }

  service.faults.clockSkewMs = 59 * 60_000
  const read = async () => (await fetch(longest.recording_url ?? '', { method: 'HEAD' })).status
  expect(await read()).toBe(200)
  service.files.expireAddresses()
  expect(await read()).toBe(403)
})
