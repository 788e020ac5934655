// After an outage the service repeats what the page has missed. Of a call that came and ended meanwhile nothing is
// to be seen, so a new call waits for a moment whether its hang-up follows.
import type { DeskPhoneFrame } from './desk-phone-frames'

/** How long a new connection may bring old frames. */
const REPETITION_MS = 5_000
const PATIENCE_MS = 1_000

interface WaitingCall {
  timer: ReturnType<typeof setTimeout>
  frames: (() => void)[]
}

export class RepeatedFrames {
  readonly #waiting = new Map<string, WaitingCall>()

  constructor(private readonly getConnectionAgeMs: () => number) {}

  /** Shows the frame now or, of a call that may be over already, in a moment. */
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
