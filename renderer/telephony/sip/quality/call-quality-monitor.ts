// Monitors the audio quality of one call. Reports poor quality once, and a summary at the end. Errors in here never
// affect the call.
import { SipClientAnalyticsEvent } from '@/core/analytics/sip-client-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import type { Logger } from '@/core/logging/logger'
import { withDeadline } from '../timing'
import {
  deriveCallQualitySample,
  type QualitySample,
  type RtpSnapshot,
  readRtpSnapshot,
  round,
  summarizeCallQuality,
} from './rtp-quality'

const POLL_INTERVAL_MS = 10_000
/**
 * Shorter than the interval, so that a hanging request is normally given up before the next poll
 * is due.
 */
const STATS_TIMEOUT_MS = 5_000
/**
 * Counts consecutive failures only. A successful report sets the count back to 0.
 */
const MAX_FAILURES = 3
const DEGRADED_MOS = 3
const DEGRADED_LOSS_PCT = 5

interface MonitoredCall {
  callUuid: string
  direction: 'inbound' | 'outbound'
}

export class CallQualityMonitor {
  readonly #startedAt = Date.now()
  readonly #samples: QualitySample[] = []
  readonly #timer: ReturnType<typeof setInterval>
  /**
   * The baseline for the next sample. It is undefined until the first report has arrived.
   */
  #last: RtpSnapshot | undefined
  #failures = 0
  #isPolling = false
  #isDegraded = false
  #isStopped = false

  constructor(
    private readonly call: MonitoredCall,
    private readonly connection: RTCPeerConnection,
    private readonly logger: Logger,
  ) {
    this.#timer = setInterval(() => void this.#poll(), POLL_INTERVAL_MS)
  }

  /**
   * Ends the polling and sends the summary, unless there is no sample to summarize. Repeated calls
   * have no effect, because the monitor may have stopped itself before the call ends.
   */
  stop(): void {
    if (this.#isStopped) return
    this.#isStopped = true
    clearInterval(this.#timer)
    if (this.#samples.length === 0) return
    this.#track(SipClientAnalyticsEvent.CallQualitySummary, {
      durationMs: Date.now() - this.#startedAt,
      ...summarizeCallQuality(this.#samples),
      degraded: this.#isDegraded,
    })
  }

  async #poll(): Promise<void> {
    // Two polls must not overlap, or a late report could become the baseline of a newer one.
    if (this.#isPolling) return
    const { connectionState } = this.connection
    // A connection that is only `disconnected` is still polled, because it can recover. These two
    // states are final for the monitor.
    if (connectionState === 'closed' || connectionState === 'failed') {
      this.logger.info(`CallQualityMonitor: peer connection ${connectionState}, stopping`)
      this.stop()
      return
    }
    this.#isPolling = true
    try {
      const report = await withDeadline(this.connection.getStats(), STATS_TIMEOUT_MS)
      // The call may have ended during the wait. Its summary has been sent by then, so a late
      // sample must not be added or reported.
      if (this.#isStopped) return
      this.#failures = 0
      this.#handleSnapshot(readRtpSnapshot(report))
    } catch (error) {
      this.#countFailure(error)
    } finally {
      this.#isPolling = false
    }
  }

  #countFailure(error: unknown): void {
    this.#failures++
    this.logger.debug('CallQualityMonitor: getStats skipped', { callUuid: this.call.callUuid, error })
    if (this.#failures < MAX_FAILURES || this.#isStopped) return
    this.logger.info(`CallQualityMonitor: stopping after ${this.#failures} consecutive getStats failures`)
    this.stop()
  }

  #handleSnapshot(snapshot: RtpSnapshot): void {
    const sample = this.#last && deriveCallQualitySample(this.#last, snapshot)
    this.#last = snapshot
    if (!sample) return
    this.#samples.push(sample)
    // Either limit is enough. A loss of 5 % alone still scores about 4.04, so the limit for the
    // score wouldn't detect it.
    const isBad = sample.mos <= DEGRADED_MOS || sample.lossPct >= DEGRADED_LOSS_PCT
    // Bad samples after the first are still kept for the summary, but not reported again.
    if (!isBad || this.#isDegraded) return
    this.#isDegraded = true
    this.#track(SipClientAnalyticsEvent.CallQualityDegraded, {
      jitterMs: round(sample.jitterMs),
      rttMs: round(sample.rttMs),
      lossPct: round(sample.lossPct, 2),
      mos: round(sample.mos, 2),
      elapsedMs: Date.now() - this.#startedAt,
    })
  }

  #track(event: SipClientAnalyticsEvent, fields: Record<string, unknown>): void {
    telemetry.track(AnalyticsNamespace.SIP_CLIENT, event, { ...this.call, ...fields })
  }
}
