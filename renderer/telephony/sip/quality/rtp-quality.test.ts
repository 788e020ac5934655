/*
 * Checks the calculations with plain objects instead of a real connection: from the entries of a
 * report to a snapshot, from two snapshots to a sample with its score, and from the samples to a
 * summary.
 */
import { expect, it } from 'vitest'
import {
  deriveCallQualitySample,
  estimateMos,
  type RtpSnapshot,
  readRtpSnapshot,
  summarizeCallQuality,
} from './rtp-quality'

/**
 * The earlier snapshot of each comparison. The cases change single fields for the later one, so
 * 1040 received packets stand for 40 new ones.
 */
const start: RtpSnapshot = {
  jitterMs: 0,
  rttMs: 0,
  packetsLost: 0,
  packetsReceived: 1000,
  concealedSamples: 0,
  totalSamplesReceived: 8000,
}

// A loss of 40 % would make the rating factor negative. It is limited to 0, which gives the score
// 1. Invalid values count as 0 and therefore score like a perfect line.
it.each([
  ['a perfect line', { rttMs: 0, jitterMs: 0, lossPct: 0 }, 4.4],
  ['5 % lost', { rttMs: 0, jitterMs: 0, lossPct: 5 }, 4.04],
  ['a bad line', { rttMs: 500, jitterMs: 50, lossPct: 10 }, 2.27],
  ['an unusable line', { rttMs: 0, jitterMs: 0, lossPct: 40 }, 1],
  ['invalid values', { rttMs: Number.NaN, jitterMs: -3, lossPct: 0 }, 4.4],
])('scores %s', (_line, connection, mos) => {
  expect(estimateMos(connection)).toBeCloseTo(mos, 2)
})

// With 40 received and 10 lost packets, the minimum of 50 is just reached, and the loss is 10 / 50
// = 20 %. With 30 received, there are only 40 packets, so it remains 0.
it.each([
  ['no sample without audio', {}, undefined],
  ['no sample after the counters were reset', { packetsReceived: 10, totalSamplesReceived: 80 }, undefined],
  ['the packet loss', { packetsReceived: 1040, packetsLost: 10 }, { lossPct: 20 }],
  ['no packet loss for too few packets', { packetsReceived: 1030, packetsLost: 10 }, { lossPct: 0 }],
  [
    'the share of concealed samples',
    { packetsReceived: 1100, totalSamplesReceived: 9000, concealedSamples: 250 },
    { concealmentPct: 25 },
  ],
])('returns %s', (_what, change, expected) => {
  const sample = deriveCallQualitySample(start, { ...start, ...change })
  if (expected) expect(sample).toMatchObject(expected)
  else expect(sample).toBeUndefined()
})

it('reads the audio statistics, and prefers the round-trip time of the active connection', () => {
  const entries: [string, object][] = [
    ['a', { type: 'inbound-rtp', kind: 'video', jitter: 9, packetsReceived: 9 }],
    ['b', { type: 'inbound-rtp', mediaType: 'audio', jitter: 0.004, packetsReceived: 70, packetsLost: -2 }],
    ['c', { type: 'remote-inbound-rtp', kind: 'audio', roundTripTime: 0.08 }],
    ['d', { type: 'candidate-pair', currentRoundTripTime: 0.9 }],
    ['e', { type: 'candidate-pair', nominated: true, currentRoundTripTime: 0.05 }],
  ]
  expect(readRtpSnapshot(entries)).toMatchObject({
    jitterMs: 4,
    packetsReceived: 70,
    packetsLost: 0,
    rttMs: 50,
  })
  // Without the nominated pair, the 0.08 s of the remote report count.
  expect(readRtpSnapshot(entries.slice(0, 4)).rttMs).toBe(80)
})

it('summarizes a call, including the lowest scores', () => {
  // Sorted, the scores begin with 3 and 4.2. The 5th percentile has the rank 0.05 × 4 = 0.2, so it
  // is 3 + 0.2 × 1.2 = 3.24.
  const samples = [4.4, 4.3, 3, 4.4, 4.2].map(mos => ({
    jitterMs: 1,
    rttMs: 2,
    lossPct: 0,
    concealmentPct: 0,
    mos,
  }))
  expect(summarizeCallQuality(samples)).toMatchObject({
    sampleCount: 5,
    avgMos: 4.06,
    minMos: 3,
    floorMos: 3.24,
  })
})
