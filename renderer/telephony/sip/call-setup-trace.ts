import { setSpanOutcome, startFlowSpan, TracedFlow } from '@/core/logging/crash-reports'

/** Measures how long an outbound call takes to ring and to be answered. Only the first end counts. */
export class CallSetupTrace {
  readonly #startedAt = Date.now()
  readonly #span = startFlowSpan(TracedFlow.WebphoneCallSetup, { direction: 'outbound' })
  #isRinging = false
  #hasEnded = false

  ring(): void {
    if (this.#isRinging) return
    this.#isRinging = true
    this.#span.setAttribute('sip.time_to_ring_ms', Date.now() - this.#startedAt)
  }

  end(outcome: 'connected' | 'canceled' | 'failed'): void {
    if (this.#hasEnded) return
    this.#hasEnded = true
    this.#span.setAttribute('sip.setup_outcome', outcome)
    setSpanOutcome(this.#span, outcome !== 'failed')
    this.#span.end()
  }
}
