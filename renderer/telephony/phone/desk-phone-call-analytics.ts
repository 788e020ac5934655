// Creates the analytics events for calls on desk phones, like those of softphone calls. Each event is created once.
import { SipClientAnalyticsEvent } from '@/core/analytics/sip-client-events'
import { TimeConstants } from '@/core/formats/durations'

interface DeskPhoneCallEvent {
  callUuid: string
  direction: string | undefined
  /** When the event happened. This may be long ago, because the service repeats events after an outage. */
  happenedAt: number
  /** When the call was listed. */
  startedAt: number | undefined
}

interface CallOutcome {
  event: SipClientAnalyticsEvent
  fields: Record<string, unknown>
}

const ENDED_CALL_STORED_MS = 60_000
const CONNECTED_CALL_STORED_MS = TimeConstants.dayInMilliseconds

export class DeskPhoneCallAnalytics {
  readonly #connectedAt = new Map<string, number>()
  readonly #stoppedAt = new Map<string, number>()

  /** Returns the event to track, unless the call is already known as connected or ended. */
  connect({ callUuid, direction, happenedAt }: DeskPhoneCallEvent): CallOutcome | undefined {
    this.#removeOldCalls()
    if (this.#stoppedAt.has(callUuid) || this.#connectedAt.has(callUuid)) return undefined
    this.#connectedAt.set(callUuid, happenedAt)
    return createOutcome(SipClientAnalyticsEvent.CallConnected, { callUuid, direction, connected: true })
  }

  /** Returns the event to track. There is none for an unanswered inbound call. */
  stop({ callUuid, direction, happenedAt, startedAt }: DeskPhoneCallEvent): CallOutcome | undefined {
    const now = this.#removeOldCalls()
    if (this.#stoppedAt.has(callUuid)) return undefined
    const connectedAt = this.#connectedAt.get(callUuid)
    this.#connectedAt.delete(callUuid)
    this.#stoppedAt.set(callUuid, now)
    const connected = connectedAt !== undefined
    if (!connected && direction !== 'outbound') return undefined
    const start = connectedAt ?? startedAt
    return createOutcome(connected ? SipClientAnalyticsEvent.CallEnded : SipClientAnalyticsEvent.CallFailed, {
      callUuid,
      direction,
      connected,
      ...(start !== undefined && { durationMs: Math.max(0, happenedAt - start) }),
    })
  }

  #removeOldCalls(): number {
    const now = Date.now()
    deleteBefore(this.#connectedAt, now - CONNECTED_CALL_STORED_MS)
    deleteBefore(this.#stoppedAt, now - ENDED_CALL_STORED_MS)
    return now
  }
}

function createOutcome(event: SipClientAnalyticsEvent, fields: Record<string, unknown>): CallOutcome {
  return { event, fields: { ...fields, transport: 'deskphone' } }
}

function deleteBefore(times: Map<string, number>, limit: number): void {
  for (const [callUuid, time] of times) if (time <= limit) times.delete(callUuid)
}
