// Connects the audio of the parties of a call. Tones and mixed audio are not sent by a timer: whenever a party sends a
// packet, it gets one back.
import { createTone, getTonePacket, mixPackets, type ToneAudio } from './tones'

export const HOLD_HERTZ = 330
export const RING_HERTZ = 440
export const HOLD_TONE_AUDIO = createTone([HOLD_HERTZ])
export const RING_TONE_AUDIO = createTone([RING_HERTZ, 480], 1, 2)

/** An audio packet of 20 ms. Sequence and timestamp are continuous as long as the speaker stays the same. */
export interface AudioPacket {
  speaker: ConversationParty
  sequence: number
  timestamp: number
  payload: Buffer
}

/** A party of a call: an app or an external phone. */
export interface ConversationParty {
  /** The number that the other parties see. */
  readonly number: string
  readonly name: string
  /** Aborted when the party has left the call. */
  readonly endSignal: AbortSignal
  /** Whether the party has put the others on hold. */
  readonly isHolding: boolean
  conversation: Conversation | undefined
  receiveAudio(packet: AudioPacket): void
  receiveTone(digit: string): void
  /** Requests that the party calls this number itself. Resolves to the status of its response. */
  refer(number: string): Promise<number>
  hangUp(): void
}

/** The maximum number of packets that are buffered for a listener whose own packets are late. */
const MAX_BUFFERED_PACKETS = 4

export class Conversation {
  private readonly members = new Map<ConversationParty, Map<ConversationParty, Buffer[]>>()

  constructor(
    /** The tone for a party that is alone in the conversation. Without it, the last party is disconnected. */
    public tone?: ToneAudio,
  ) {}

  get parties(): ConversationParty[] {
    return [...this.members.keys()]
  }

  /** Returns the other party if the conversation has exactly two. */
  getOther(party: ConversationParty): ConversationParty | undefined {
    const others = this.parties.filter(other => other !== party)
    return others.length === 1 ? others[0] : undefined
  }

  /**
   * Adds a party, and removes it from its former conversation. If the party has hung up in the meantime, it is removed
   * here as well.
   */
  join(party: ConversationParty): void {
    const formerConversation = party.conversation
    if (formerConversation === this) return
    this.members.set(party, new Map())
    party.conversation = this
    formerConversation?.remove(party)
    if (party.endSignal.aborted) this.leave(party)
  }

  leave(party: ConversationParty): void {
    party.conversation = undefined
    this.remove(party)
  }

  relayAudio(packet: AudioPacket): void {
    const { speaker, payload } = packet
    for (const [listener, bufferedPackets] of this.members) {
      if (listener === speaker || listener.isHolding) continue
      const speakers = this.getSpeakers(listener)
      if (!speakers.includes(speaker)) continue
      if (speakers.length === 1) listener.receiveAudio(packet)
      else
        bufferedPackets.set(
          speaker,
          [...(bufferedPackets.get(speaker) ?? []), payload].slice(-MAX_BUFFERED_PACKETS),
        )
    }
    if (!speaker.isHolding) this.sendMixedAudio(packet)
  }

  private sendMixedAudio(packet: AudioPacket): void {
    const speakers = this.getSpeakers(packet.speaker)
    if (speakers.length === 1) return
    const bufferedPackets = this.members.get(packet.speaker)
    const payload =
      speakers.length === 0
        ? getTonePacket(this.tone ?? HOLD_TONE_AUDIO, packet.timestamp)
        : mixPackets(speakers.flatMap(speaker => bufferedPackets?.get(speaker)?.shift() ?? []))
    packet.speaker.receiveAudio({ ...packet, payload })
  }

  private getSpeakers(listener: ConversationParty): ConversationParty[] {
    return this.parties.filter(party => party !== listener && !party.isHolding)
  }

  /** Disconnects a party that is alone in the conversation, unless there is a tone for it to hear. */
  hangUpLast(): void {
    const [last] = this.parties
    if (this.members.size === 1 && !this.tone) last?.hangUp()
  }

  private remove(party: ConversationParty): void {
    this.members.delete(party)
    this.hangUpLast()
  }
}
