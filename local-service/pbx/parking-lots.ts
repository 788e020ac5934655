// Parks calls until a phone dials the number of their parking lot.
import { type Conversation, type ConversationParty, HOLD_TONE_AUDIO } from './conversation'
import type { Presence } from './presence'
import { UnreachableError } from './unreachable-error'

/** The prefix of a parking lot's number in the address to which calls are transferred and whose presence is watched. */
export const PARK_PREFIX = 'park+'

export class ParkingLots {
  private readonly parked = new Map<string, Conversation>()

  constructor(
    private readonly numbers: string[],
    private readonly presence: Presence,
  ) {}

  has(number: string): boolean {
    return this.numbers.includes(number)
  }

  /** Throws if no call can be parked in this lot. */
  checkIsFree(number: string): void {
    if (!this.has(number)) throw new UnreachableError(404)
    if (this.parked.has(number)) throw new UnreachableError(486)
  }

  /** Parks a party. It stays in its conversation when the others leave. */
  park(number: string, party: ConversationParty, conversation: Conversation): void {
    conversation.tone = HOLD_TONE_AUDIO
    this.parked.set(number, conversation)
    this.presence.updateState(PARK_PREFIX + number, number, 'confirmed')
    party.endSignal.addEventListener('abort', () => {
      if (this.parked.get(number) === conversation) this.retrieve(number)
    })
  }

  /** Removes the parked call from the lot and returns its conversation, for the caller to join. */
  retrieve(number: string): Conversation {
    const conversation = this.parked.get(number)
    if (!conversation) throw new UnreachableError(404)
    this.parked.delete(number)
    this.presence.updateState(PARK_PREFIX + number, number, undefined)
    conversation.tone = undefined
    return conversation
  }
}
