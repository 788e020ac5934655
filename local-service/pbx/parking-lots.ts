// Where calls wait until somebody dials their lot.
import { type Conversation, HOLD_TONE, type Party } from './conversation'
import type { Presence } from './presence'
import { Unreached } from './unreached'

/** Before a lot's number, in the address to which a call is sent and at which the lot is watched. */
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

  /** Throws unless a call can be parked there. */
  checkIsFree(number: string): void {
    if (!this.has(number)) throw new Unreached(404)
    if (this.parked.has(number)) throw new Unreached(486)
  }

  /** The party stays in its conversation, whoever else leaves. */
  park(number: string, party: Party, conversation: Conversation): void {
    conversation.tone = HOLD_TONE
    this.parked.set(number, conversation)
    this.presence.tell(PARK_PREFIX + number, number, 'confirmed')
    party.gone.addEventListener('abort', () => {
      if (this.parked.get(number) === conversation) this.fetch(number)
    })
  }

  /** The conversation in which the parked party waits, for somebody to join. */
  fetch(number: string): Conversation {
    const conversation = this.parked.get(number)
    if (!conversation) throw new Unreached(404)
    this.parked.delete(number)
    this.presence.tell(PARK_PREFIX + number, number, undefined)
    conversation.tone = undefined
    return conversation
  }
}
