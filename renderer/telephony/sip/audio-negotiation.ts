import { type Session, SessionState, type Web } from 'sip.js'
import { CallMedia } from './call-media'
import { isRequestPendingError, sendInDialogRequest } from './call-requests'
import { getDescriptionWithHoldDirection } from './hold-offer'
import { wait } from './timing'

const RETRY_DELAY_MS = 1_000

/** Negotiates the audio of a connected call: whether it is on hold, and over which connection it is sent. */
export class AudioNegotiation {
  #isOnHold = false

  constructor(
    private readonly session: Session,
    private readonly callEnd: Promise<void>,
  ) {}

  /**
   * Sends a new offer, and resolves once the remote party has accepted it. Without `isOnHold`, only the connection is
   * renewed.
   */
  async negotiate(isOnHold = this.#isOnHold): Promise<void> {
    await this.#sendOffer(isOnHold).catch(async error => {
      if (!isRequestPendingError(error)) throw error
      await wait(RETRY_DELAY_MS)
      if (this.session.state !== SessionState.Established) throw error
      await this.#sendOffer(isOnHold)
    })
    this.#isOnHold = isOnHold
  }

  async #sendOffer(isOnHold: boolean): Promise<void> {
    const { session } = this
    const { state, sessionDescriptionHandler: media } = session
    if (state !== SessionState.Established) throw new Error(`Cannot hold or resume a call in state ${state}`)
    const options: Web.SessionDescriptionHandlerOptions = {
      offerOptions: { iceRestart: media instanceof CallMedia && media.isConnectionLost },
    }
    try {
      await sendInDialogRequest(this.callEnd, requestDelegate =>
        session.invite({
          requestDelegate,
          sessionDescriptionHandlerOptions: options,
          sessionDescriptionHandlerModifiers: [
            description => getDescriptionWithHoldDirection(description, isOnHold),
          ],
        }),
      )
    } finally {
      // The library would also apply these options to its response to the next offer of the remote party.
      session.sessionDescriptionHandlerModifiersReInvite = []
      session.sessionDescriptionHandlerOptionsReInvite = {}
    }
  }
}
