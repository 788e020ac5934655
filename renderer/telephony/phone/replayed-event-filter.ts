// After an outage, the service replays the events that the page has missed. A call that started and ended during the
// outage must not appear. So a new call is shown after a short delay, in which its hangup event may arrive.
import type { DeskPhoneEvent } from './desk-phone-events'

/** How long a new connection may deliver old events. */
const REPETITION_PERIOD_MS = 5_000
const DELAY_MS = 1_000

interface DelayedCall {
  timer: ReturnType<typeof setTimeout>
  callbacks: (() => void)[]
}

/** Delays the events of new calls just after a reconnect. */
export class ReplayedEventFilter {
  readonly #delayedCalls = new Map<string, DelayedCall>()

  constructor(private readonly getConnectionAgeMs: () => number) {}

  /**
   * Shows the event now. Just after a reconnect, events of a call that the page doesn't know yet are delayed, because
   * the call may have ended already.
   */
  handleEvent(
    callUuid: string,
    { eventType }: DeskPhoneEvent,
    isUnknownCall: boolean,
    show: () => void,
  ): void {
    const waiting = this.#delayedCalls.get(callUuid)
    if (eventType === 'LINE_EXTENSION_HANGUP') {
      this.#cancel(callUuid)
      show()
    } else if (waiting) waiting.callbacks.push(show)
    else if (isUnknownCall && this.getConnectionAgeMs() < REPETITION_PERIOD_MS) this.#delay(callUuid, show)
    else show()
  }

  close(): void {
    for (const callUuid of this.#delayedCalls.keys()) this.#cancel(callUuid)
  }

  #delay(callUuid: string, show: () => void): void {
    const callbacks = [show]
    const timer = setTimeout(() => {
      this.#delayedCalls.delete(callUuid)
      for (const callback of callbacks) callback()
    }, DELAY_MS)
    this.#delayedCalls.set(callUuid, { timer, callbacks })
  }

  #cancel(callUuid: string): void {
    clearTimeout(this.#delayedCalls.get(callUuid)?.timer)
    this.#delayedCalls.delete(callUuid)
  }
}
