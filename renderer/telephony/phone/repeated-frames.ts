// After an outage, the service repeats the events that the page has missed. A call that started and ended during the
// outage must not appear. So a new call is shown after a short delay, in which its hangup event may arrive.
import type { DeskPhoneFrame } from './desk-phone-frames'

/** How long a new connection may deliver old events. */
const REPETITION_MS = 5_000
const PATIENCE_MS = 1_000

interface WaitingCall {
  timer: ReturnType<typeof setTimeout>
  frames: (() => void)[]
}

export class RepeatedFrames {
  readonly #waiting = new Map<string, WaitingCall>()

  constructor(private readonly getConnectionAgeMs: () => number) {}

  /** Shows the event now, or after a delay if the call may have ended already. */
  take(callUuid: string, { eventType }: DeskPhoneFrame, isNew: boolean, show: () => void): void {
    const waiting = this.#waiting.get(callUuid)
    if (eventType === 'LINE_EXTENSION_HANGUP') {
      this.#drop(callUuid)
      show()
    } else if (waiting) waiting.frames.push(show)
    else if (isNew && this.getConnectionAgeMs() < REPETITION_MS) this.#wait(callUuid, show)
    else show()
  }

  close(): void {
    for (const callUuid of this.#waiting.keys()) this.#drop(callUuid)
  }

  #wait(callUuid: string, show: () => void): void {
    const frames = [show]
    const timer = setTimeout(() => {
      this.#waiting.delete(callUuid)
      for (const showFrame of frames) showFrame()
    }, PATIENCE_MS)
    this.#waiting.set(callUuid, { timer, frames })
  }

  #drop(callUuid: string): void {
    clearTimeout(this.#waiting.get(callUuid)?.timer)
    this.#waiting.delete(callUuid)
  }
}
