import { Core, RequestPendingError, type Session, SessionState, type Web } from 'sip.js'
import { CallMedia } from './call-media'
import { isRequestPendingError, REQUEST_PENDING, sendInDialogRequest } from './call-requests'
import { wait } from './timing'

const RETRY_DELAY_MS = 1_000
/** The user sees an error after five seconds, so a call must not be held or resumed much later. */
const MAX_HOLD_ATTEMPTS = 5

/** Negotiates the audio of a connected call: whether it is on hold, and over which connection it is sent. */
export class AudioNegotiation {
  #isOnHold = false

  constructor(
    private readonly session: Session,
    private readonly callEnd: Promise<void>,
  ) {}

  /**
   * Sends a new offer, and resolves once the remote party has accepted it. Without `isOnHold`, only the connection is
   * renewed. Other changes of the call come first.
   */
  async negotiate(isOnHold?: boolean): Promise<void> {
    for (let attempt = 1; ; attempt++) {
      try {
        return await this.#sendOffer(isOnHold ?? this.#isOnHold)
      } catch (error) {
        const isLate = isOnHold !== undefined && attempt === MAX_HOLD_ATTEMPTS
        if (!isRequestPendingError(error) || isLate) throw error
      }
      await wait(RETRY_DELAY_MS)
    }
  }

  async #sendOffer(isOnHold: boolean): Promise<void> {
    const { session } = this
    const { state, sessionDescriptionHandler: media } = session
    if (state !== SessionState.Established) throw new Error(`Cannot hold or resume a call in state ${state}`)
    await this.#discardUnacknowledgedRenewal()
    if (this.#isNegotiating) throw new RequestPendingError('Another change of the call is pending.')
    const options: Web.SessionDescriptionHandlerOptions = {
      hold: isOnHold,
      offerOptions: { iceRestart: media instanceof CallMedia && media.isConnectionLost },
    }
    try {
      await sendInDialogRequest(this.callEnd, requestDelegate =>
        this.#rejectOffersDuring(
          session.invite({ requestDelegate, sessionDescriptionHandlerOptions: options }),
        ),
      )
      this.#isOnHold = isOnHold
    } finally {
      // The library uses these options when the remote party renews the call.
      const optionsForRenewal: Web.SessionDescriptionHandlerOptions = { hold: this.#isOnHold }
      session.sessionDescriptionHandlerOptionsReInvite = optionsForRenewal
    }
  }

  /**
   * Whether an offer of either party is pending, or the answer to the call isn't acknowledged yet. The library only
   * notices some of these cases, and only after it has created another offer, which would block all later ones. If the
   * call was just answered, it would end the call.
   */
  get #isNegotiating(): boolean {
    const { dialog, sessionDescriptionHandler: media } = this.session
    const isOfferPending = media instanceof CallMedia && media.peerConnection?.signalingState !== 'stable'
    const isAwaitingAck =
      dialog?.sessionState === Core.SessionState.AckWait ||
      (dialog instanceof Core.SessionDialog && dialog.reinviteUserAgentServer !== undefined)
    return isOfferPending || isAwaitingAck
  }

  /**
   * Rejects renewals by the remote party until this phone has created and sent its own offer. The library would take the
   * other offer for the answer, and the call would stay silent.
   */
  async #rejectOffersDuring(sending: Promise<unknown>): Promise<void> {
    const { dialog } = this.session
    const delegate = dialog?.delegate
    const rejectingDelegate: Core.SessionDelegate = {
      ...delegate,
      onInvite: renewal => void renewal.reject({ statusCode: REQUEST_PENDING }),
    }
    if (dialog) dialog.delegate = rejectingDelegate
    try {
      await sending
    } finally {
      if (dialog?.delegate === rejectingDelegate) dialog.delegate = delegate
    }
  }

  /**
   * Discards a renewal by the remote party whose ACK was lost with the connection. The library stops waiting for it after
   * half a minute, but would block all later changes of the call.
   */
  async #discardUnacknowledgedRenewal(): Promise<void> {
    const { dialog, sessionDescriptionHandler: media } = this.session
    if (!(dialog instanceof Core.SessionDialog)) return
    if (dialog.reinviteUserAgentServer?.transaction.state !== Core.TransactionState.Terminated) return
    dialog.reinviteUserAgentServer = undefined
    dialog.signalingStateRollback()
    if (media instanceof CallMedia && media.peerConnection?.signalingState === 'have-local-offer') {
      await media.rollbackDescription()
    }
  }
}
