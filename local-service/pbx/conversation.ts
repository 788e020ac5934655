// Who hears whom. Nothing here has a clock: sound that has no single speaker (a tone, a mix) comes at the pace
// at which its listener's own packets arrive.
import { createTone, cutTone, mix, type Tone } from './tones'

export const HOLD_HERTZ = 330
export const RING_HERTZ = 440
export const HOLD_TONE = createTone([HOLD_HERTZ])
export const RING_TONE = createTone([RING_HERTZ, 480], 1, 2)

/** 20 ms of sound. Sequence and timestamp count on as long as the speaker is the same. */
export interface Speech {
  speaker: Party
  sequence: number
  timestamp: number
  payload: Buffer
}

/** One end of a call: an app, or somebody outside. */
export interface Party {
  /** What the others see of it. */
  readonly number: string
  readonly name: string
  /** Aborted once it has no part in the call any more. */
  readonly gone: AbortSignal
  /** It wants to hear nobody, and nobody to hear it. */
  readonly isHolding: boolean
  conversation: Conversation | undefined
  hear(speech: Speech): void
  press(digit: string): void
  /** The other side asks it to call this number by itself; gives the status of its answer. */
  refer(number: string): Promise<number>
  hangUp(): void
}

/** How much of a voice may wait for a listener whose own packets are late. */
const WAITING_PACKETS = 4

export class Conversation {
  private readonly members = new Map<Party, Map<Party, Buffer[]>>()

  constructor(
    /** What somebody hears who is alone here; without it, the one who is left is hung up. */
    public tone?: Tone,
  ) {}

  get parties(): Party[] {
    return [...this.members.keys()]
  }

  /** Whom a party of two talks to. */
  getOther(party: Party): Party | undefined {
    const others = this.parties.filter(other => other !== party)
    return others.length === 1 ? others[0] : undefined
  }

  /** Whoever takes part elsewhere leaves there. Somebody who is gone by now leaves here, too. */
  join(party: Party): void {
    const left = party.conversation
    if (left === this) return
    this.members.set(party, new Map())
    party.conversation = this
    left?.remove(party)
    if (party.gone.aborted) this.leave(party)
  }

  leave(party: Party): void {
    party.conversation = undefined
    this.remove(party)
  }

  takeSpeech(speech: Speech): void {
    const { speaker, payload } = speech
    for (const [listener, waiting] of this.members) {
      if (listener === speaker || listener.isHolding) continue
      const speakers = this.getSpeakers(listener)
      if (!speakers.includes(speaker)) continue
      if (speakers.length === 1) listener.hear(speech)
      else waiting.set(speaker, [...(waiting.get(speaker) ?? []), payload].slice(-WAITING_PACKETS))
    }
    if (!speaker.isHolding) this.answerWithMix(speech)
  }

  private answerWithMix(speech: Speech): void {
    const speakers = this.getSpeakers(speech.speaker)
    if (speakers.length === 1) return
    const waiting = this.members.get(speech.speaker)
    const payload =
      speakers.length === 0
        ? cutTone(this.tone ?? HOLD_TONE, speech.timestamp)
        : mix(speakers.flatMap(speaker => waiting?.get(speaker)?.shift() ?? []))
    speech.speaker.hear({ ...speech, payload })
  }

  private getSpeakers(listener: Party): Party[] {
    return this.parties.filter(party => party !== listener && !party.isHolding)
  }

  /** Nobody stays on the line alone, unless a tone tells them to wait. */
  hangUpLast(): void {
    const [last] = this.parties
    if (this.members.size === 1 && !this.tone) last?.hangUp()
  }

  private remove(party: Party): void {
    this.members.delete(party)
    this.hangUpLast()
  }
}
