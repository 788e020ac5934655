// Calculates the audio quality of a call from the statistics of its connection.

/** Statistics at one moment. The counters start with the call. */
export interface RtpSnapshot {
  /**
   * Like the round-trip time, this is a current value and not a counter, so a sample takes it over
   * without a subtraction.
   */
  jitterMs: number
  rttMs: number
  packetsLost: number
  packetsReceived: number
  /**
   * Samples that the receiver synthesized because the real audio was missing or late. They are
   * included in the total.
   */
  concealedSamples: number
  totalSamplesReceived: number
}

/** The quality between two snapshots. */
export interface QualitySample {
  jitterMs: number
  rttMs: number
  /**
   * Lost packets as a share of the received and lost ones. It is also 0 if there were too few
   * packets to tell.
   */
  lossPct: number
  concealmentPct: number
  /** Mean opinion score, from 1 (unusable) to 4.5 (perfect). */
  mos: number
}

/** With fewer packets, a single lost one would have too much weight. */
const MIN_PACKETS_FOR_LOSS = 50

/**
 * Takes pairs of ID and entry, as a report of `getStats` yields them. Missing values become 0. If
 * there are several matching entries of one type, the last one counts.
 */
export function readRtpSnapshot(report: Iterable<readonly [string, unknown]>): RtpSnapshot {
  const snapshot = {
    jitterMs: 0,
    packetsLost: 0,
    packetsReceived: 0,
    concealedSamples: 0,
    totalSamplesReceived: 0,
  }
  let remoteRttMs: number | undefined
  let pairRttMs: number | undefined
  for (const [, entry] of report) {
    const isAudio = (read(entry, 'kind') ?? read(entry, 'mediaType')) === 'audio'
    const type = read(entry, 'type')
    if (type === 'inbound-rtp' && isAudio) {
      snapshot.jitterMs = readNumber(entry, 'jitter') * 1000
      // The browser's count can be negative, because duplicates count as received packets.
      snapshot.packetsLost = Math.max(0, readNumber(entry, 'packetsLost'))
      snapshot.packetsReceived = readNumber(entry, 'packetsReceived')
      snapshot.concealedSamples = readNumber(entry, 'concealedSamples')
      snapshot.totalSamplesReceived = readNumber(entry, 'totalSamplesReceived')
    } else if (type === 'remote-inbound-rtp' && isAudio && read(entry, 'roundTripTime') !== undefined) {
      remoteRttMs = readNumber(entry, 'roundTripTime') * 1000
    } else if (type === 'candidate-pair' && (read(entry, 'nominated') || read(entry, 'selected'))) {
      // A pair without a measurement must not set the time to 0, as this would hide the time from
      // the remote report.
      if (read(entry, 'currentRoundTripTime') !== undefined) {
        pairRttMs = readNumber(entry, 'currentRoundTripTime') * 1000
      }
    }
  }
  return { ...snapshot, rttMs: pairRttMs ?? remoteRttMs ?? 0 }
}

/** Returns `undefined` if no audio was received or the counters were reset. */
export function deriveCallQualitySample(previous: RtpSnapshot, next: RtpSnapshot): QualitySample | undefined {
  const received = next.packetsReceived - previous.packetsReceived
  const samples = next.totalSamplesReceived - previous.totalSamplesReceived
  const lost = Math.max(0, next.packetsLost - previous.packetsLost)
  // A negative difference means that the counters have started again. An interval without packets
  // is left out, because its loss of 0 would make silence score like a good line.
  if (received < 0 || samples < 0 || received + lost === 0) return undefined
  const concealed = Math.max(0, next.concealedSamples - previous.concealedSamples)
  const { jitterMs, rttMs } = next
  const lossPct = received + lost >= MIN_PACKETS_FOR_LOSS ? (lost / (received + lost)) * 100 : 0
  const concealmentPct = samples > 0 ? (concealed / samples) * 100 : 0
  return { jitterMs, rttMs, lossPct, concealmentPct, mos: estimateMos({ rttMs, jitterMs, lossPct }) }
}

/** Estimates the mean opinion score with a simplified E-model (ITU-T G.107). */
export function estimateMos(connection: Pick<QualitySample, 'rttMs' | 'jitterMs' | 'lossPct'>): number {
  // Half the round trip stands for one direction. With 500 ms and a jitter of 50 ms, the latency
  // is 250 + 100 + 10 = 360 ms and costs 24 points. A loss of 10 % costs another 25, which leaves
  // 44.2 and a score of about 2.27.
  const latency = orZero(connection.rttMs) / 2 + 2 * orZero(connection.jitterMs) + 10
  // Both formulas give 4 at 160 ms, so the cost doesn't jump there. Above that, it rises four
  // times as fast.
  const delayCost = latency < 160 ? latency / 40 : (latency - 120) / 10
  const rFactor = clamp(93.2 - delayCost - 2.5 * orZero(connection.lossPct), 0, 100)
  // The lower limit is needed because the curve dips slightly below 1 for small factors; a factor
  // of 5 gives about 0.99.
  return clamp(1 + 0.035 * rFactor + rFactor * (rFactor - 60) * (100 - rFactor) * 0.000007, 1, 4.5)
}

/** Returns the average and extreme values of a call. */
export function summarizeCallQuality(samples: readonly QualitySample[]) {
  // Needs at least one sample: without any, `Math.max` and `Math.min` return infinite values. The
  // monitor checks this before it calls.
  const all = (field: keyof QualitySample) => samples.map(sample => sample[field])
  return {
    sampleCount: samples.length,
    avgJitterMs: round(mean(all('jitterMs'))),
    maxJitterMs: round(Math.max(...all('jitterMs'))),
    avgRttMs: round(mean(all('rttMs'))),
    maxRttMs: round(Math.max(...all('rttMs'))),
    avgLossPct: round(mean(all('lossPct')), 2),
    maxLossPct: round(Math.max(...all('lossPct')), 2),
    avgConcealmentPct: round(mean(all('concealmentPct')), 2),
    maxConcealmentPct: round(Math.max(...all('concealmentPct')), 2),
    avgMos: round(mean(all('mos')), 2),
    minMos: round(Math.min(...all('mos')), 2),
    floorMos: round(percentile(all('mos'), 5), 2),
  }
}

export function round(value: number, decimals = 0): number {
  const factor = 10 ** decimals
  return Math.round(value * factor) / factor
}

function mean(values: readonly number[]): number {
  return values.length === 0 ? 0 : values.reduce((sum, value) => sum + value, 0) / values.length
}

/**
 * Interpolates between the two nearest values. For 5 values and 5 %, the rank is 0.2, so the
 * result lies 20 % of the way from the lowest to the second lowest. An empty list gives 0.
 */
function percentile(values: readonly number[], percent: number): number {
  const sorted = values.toSorted((one, other) => one - other)
  const rank = (percent / 100) * (sorted.length - 1)
  const below = sorted[Math.floor(rank)] ?? 0
  const above = sorted[Math.ceil(rank)] ?? 0
  return below + (above - below) * (rank % 1)
}

function clamp(value: number, min: number, max: number): number {
  return Math.min(Math.max(value, min), max)
}

/**
 * Keeps a NaN or negative measurement from spoiling the score; it then costs nothing.
 */
function orZero(value: number): number {
  return Number.isFinite(value) && value > 0 ? value : 0
}

/**
 * The check comes first because `Reflect.get` throws if its target is not an object.
 */
function read(entry: unknown, name: string): unknown {
  return typeof entry === 'object' && entry !== null ? Reflect.get(entry, name) : undefined
}

function readNumber(entry: unknown, name: string): number {
  const value = read(entry, name)
  return typeof value === 'number' && Number.isFinite(value) ? value : 0
}
