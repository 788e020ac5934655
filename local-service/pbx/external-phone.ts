// An external phone, which tests and the control page control.
import type { AudioPacket, Conversation, ConversationParty } from './conversation'
import { createTone, getTonePacket, PACKET_MS, PACKET_SAMPLES, ToneDetector } from './tones'

const SILENCE = createTone([])

export class ExternalPhone implements ConversationParty {
  name = ''
  readonly isHolding = false
  conversation: Conversation | undefined
  /** How it reacts to a call. `announce` sends its tone before it answers. */
  behavior: 'answer' | 'ring' | 'busy' | 'announce' = 'answer'
  /** Whether the announcement comes from another branch of a forked call than the answer. */
  announcesOnOtherBranch = false
  /** The caller ID of the last call that it received. */
  callerId = ''
  /** The keypad tones that it received during its last call. */
  digits = ''

  private endController = new AbortController()
  private tone = SILENCE
  private packetTimer: NodeJS.Timeout | undefined
  private toneDetector = new ToneDetector()
  private readonly listeners = new Set<() => void>()
  private resolveAnswer = () => {}

  constructor(
    readonly number: string,
    private readonly dial: DialExtension,
  ) {}

  get endSignal(): AbortSignal {
    return this.endController.signal
  }

  /**
   * Calls the first extension of a user, or the extension with this uuid. Resolves to the final SIP status, such as 200
   * once the call is answered, or 480 if no app is registered.
   */
  call(callee: string, call: ExternalCallOptions = {}): Promise<number> {
    this.startCall()
    return this.dial(this, callee, call)
  }

  /** Handles an incoming call. Resolves to its final SIP status. */
  async ring({ signal, onRinging, onAnnouncement, callerId }: RingOptions): Promise<number> {
    if (this.behavior === 'busy' || this.packetTimer) return 486
    this.startCall()
    this.callerId = callerId
    if (this.behavior === 'announce') onAnnouncement()
    else onRinging()
    await new Promise<void>(resolve => {
      this.resolveAnswer = resolve
      signal.addEventListener('abort', () => resolve())
      this.endSignal.addEventListener('abort', () => resolve())
      if (this.behavior === 'answer') resolve()
    })
    // It must stop ringing, or it would be busy for the next caller.
    if (signal.aborted) this.hangUp()
    return this.endSignal.aborted ? 487 : 200
  }

  /** Answers the incoming call. */
  answer(): void {
    this.resolveAnswer()
  }

  hangUp(): void {
    this.endController.abort()
    clearInterval(this.packetTimer)
    this.packetTimer = undefined
    this.conversation?.leave(this)
  }

  /** Sends a tone of this frequency from now on; 0 is silence. */
  speak(hertz: number): void {
    this.tone = hertz === 0 ? SILENCE : createTone([hertz])
  }

  /** Returns whether it currently receives a tone of this frequency. */
  hears(hertz: number): boolean {
    return this.toneDetector.hears(hertz)
  }

  /** Starts to listen. The returned function reports whether the tone was received at any time since. */
  listenFor(hertz: number): () => boolean {
    let wasHeard = false
    this.listeners.add(() => {
      wasHeard ||= this.hears(hertz)
    })
    return () => wasHeard
  }

  receiveAudio({ payload }: AudioPacket): void {
    this.toneDetector.addPacket(payload)
    for (const checkTone of this.listeners) checkTone()
  }

  receiveTone(digit: string): void {
    this.digits += digit
  }

  refer(): Promise<number> {
    return Promise.resolve(603)
  }

  /** Requests that the connected app calls this number. Resolves to the status of the response. */
  async requestCall(number: string): Promise<number> {
    return (await this.conversation?.getOther(this)?.refer(number)) ?? 481
  }

  private startCall(): void {
    this.hangUp()
    this.endController = new AbortController()
    this.digits = ''
    this.toneDetector = new ToneDetector()
    const startedAt = performance.now()
    let sequence = 0
    this.packetTimer = setInterval(() => {
      // Timers may be late, so each tick sends all packets that are due.
      for (; sequence * PACKET_MS < performance.now() - startedAt; sequence++) {
        const timestamp = sequence * PACKET_SAMPLES
        const payload = getTonePacket(this.tone, timestamp)
        this.conversation?.relayAudio({ speaker: this, sequence: sequence & 0xffff, timestamp, payload })
      }
    }, PACKET_MS)
  }
}

interface RingOptions {
  /** Aborting it stops the ringing. */
  signal: AbortSignal
  onRinging: () => void
  /** Called if the phone plays an announcement instead of ringing. The caller hears it before the call is answered. */
  onAnnouncement: () => void
  callerId: string
}

export interface ExternalCallOptions {
  /** The uuid of the call in realtime events. Default: a random one. */
  uuid?: string
  /** The call queue from which the call comes. */
  queueId?: string
  /** Whether the call was started with "click to call". */
  isClickToCall?: boolean
  /** Whether the called app should answer automatically. */
  isIntercom?: boolean
  /** The caller's address for the app, such as `tel:+12025550199`. */
  from?: string
}

export type DialExtension = (
  phone: ExternalPhone,
  callee: string,
  call: ExternalCallOptions,
) => Promise<number>
