// Somebody with a number outside the PBX, who does what a test or a person at the controls says.
import type { Conversation, Party, Speech } from './conversation'
import { createTone, cutTone, Ear, PACKET_MS, PACKET_SAMPLES } from './tones'

const SILENCE = createTone([])

export class OutsidePhone implements Party {
  name = ''
  readonly isHolding = false
  conversation: Conversation | undefined
  /** What it does when it is called. `announce` sends its tone before it answers. */
  whenCalled: 'answer' | 'ring' | 'busy' | 'announce' = 'answer'
  /** The call was forked: the announcement comes from another branch than the answer. */
  announcesOnOtherBranch = false
  /** The number that it was shown when it was called last. */
  calledBy = ''
  /** The digits that were pressed for it in its last call. */
  digits = ''

  private ending = new AbortController()
  private tone = SILENCE
  private clock: NodeJS.Timeout | undefined
  private ear = new Ear()
  private readonly listeners = new Set<() => void>()
  private pickUp = () => {}

  constructor(
    readonly number: string,
    private readonly dial: Dial,
  ) {}

  get gone(): AbortSignal {
    return this.ending.signal
  }

  /**
   * Rings a person's first line, or the extension of that uuid; resolves once it is answered (200) or not
   * (486 when it is busy, 480 when no app is there).
   */
  call(callee: string, call: OutsideCall = {}): Promise<number> {
    this.begin()
    return this.dial(this, callee, call)
  }

  /** Is called. */
  async ring({ signal, onRinging, onAnnouncement, calledBy }: RingOptions): Promise<number> {
    if (this.whenCalled === 'busy' || this.clock) return 486
    this.begin()
    this.calledBy = calledBy
    if (this.whenCalled === 'announce') onAnnouncement()
    else onRinging()
    await new Promise<void>(resolve => {
      this.pickUp = resolve
      signal.addEventListener('abort', () => resolve())
      this.gone.addEventListener('abort', () => resolve())
      if (this.whenCalled === 'answer') resolve()
    })
    return signal.aborted || this.gone.aborted ? 487 : 200
  }

  /** Picks up what rings. */
  answer(): void {
    this.pickUp()
  }

  hangUp(): void {
    this.ending.abort()
    clearInterval(this.clock)
    this.clock = undefined
    this.conversation?.leave(this)
  }

  /** Says a tone of so many hertz from now on; 0 is silence. */
  speak(hertz: number): void {
    this.tone = hertz === 0 ? SILENCE : createTone([hertz])
  }

  /** Whether it hears a tone of so many hertz now. */
  hears(hertz: number): boolean {
    return this.ear.hears(hertz)
  }

  /** Listens from now on; the function that comes back tells whether the tone was heard at any moment since. */
  listenFor(hertz: number): () => boolean {
    let wasHeard = false
    this.listeners.add(() => {
      wasHeard ||= this.hears(hertz)
    })
    return () => wasHeard
  }

  hear({ payload }: Speech): void {
    this.ear.take(payload)
    for (const listen of this.listeners) listen()
  }

  press(digit: string): void {
    this.digits += digit
  }

  refer(): Promise<number> {
    return Promise.resolve(603)
  }

  /** Asks the app that it talks to for a call to this number; gives the status of the answer. */
  async askToCall(number: string): Promise<number> {
    return (await this.conversation?.getOther(this)?.refer(number)) ?? 481
  }

  private begin(): void {
    this.hangUp()
    this.ending = new AbortController()
    this.digits = ''
    this.ear = new Ear()
    const startedAt = performance.now()
    let sequence = 0
    this.clock = setInterval(() => {
      // A timer comes late, a line does not: whatever is due goes out.
      for (; sequence * PACKET_MS < performance.now() - startedAt; sequence++) {
        const timestamp = sequence * PACKET_SAMPLES
        const payload = cutTone(this.tone, timestamp)
        this.conversation?.takeSpeech({ speaker: this, sequence: sequence & 0xffff, timestamp, payload })
      }
    }, PACKET_MS)
  }
}

interface RingOptions {
  /** Ends the ringing. */
  signal: AbortSignal
  onRinging: () => void
  /** The caller hears the phone before it answers. */
  onAnnouncement: () => void
  /** The number that the phone is shown. */
  calledBy: string
}

export interface OutsideCall {
  /** The call's name in the realtime frames; drawn by chance, unless given. */
  uuid?: string
  /** It comes through this call queue. */
  queueId?: string
  /** It was asked for by a click in the app. */
  isClickToCall?: boolean
  /** The phone should pick up by itself. */
  isIntercom?: boolean
  /** What the app reads as the caller's address: `tel:+12025550199`, say. */
  from?: string
}

export type Dial = (phone: OutsidePhone, callee: string, call: OutsideCall) => Promise<number>
