import { Invitation, type Session, Web } from 'sip.js'
import { deployment } from '@/core/platform/deployment'

/** In milliseconds. Limits the delay of a call by an unreachable ICE server. */
const iceGatheringTimeout = 500
const NOT_ACCEPTABLE = 488

/** The audio connection of one call. `openMicrophone` returns the stream that it sends. */
export class CallMedia extends Web.SessionDescriptionHandler {
  /** Resolves once the latest early description is applied, or has failed. */
  #earlyDescription = Promise.resolve()

  constructor(
    private readonly session: Session,
    openMicrophone: () => Promise<MediaStream>,
  ) {
    super(session.userAgent.getLogger('sip.SessionDescriptionHandler'), openMicrophone, {
      iceGatheringTimeout,
      peerConnectionConfiguration: { iceServers: deployment.iceServers },
    })
  }

  /** Whether the audio is not connected yet, or its connection is lost. */
  get isConnecting(): boolean {
    const state = this.peerConnection?.connectionState
    return state === 'new' || state === 'connecting' || this.isConnectionLost
  }

  /** Applies the description that the remote party sends before it answers the call. */
  setEarlyDescription(sdp: string): Promise<void> {
    const description = this.#earlyDescription.then(() => this.#setRemoteAnswer('pranswer', sdp))
    this.#earlyDescription = description.catch(() => {})
    return description
  }

  /**
   * Applies an offer or answer of the remote party. Unlike the library, it doesn't add the microphone before the first
   * offer: Chromium would end the sound of the call as soon as a later offer of this phone is rolled back.
   */
  override async setDescription(sdp: string): Promise<void> {
    await this.#earlyDescription
    const connection = this.peerConnection
    if (!connection) throw new Error('The audio connection is closed.')
    // The library doesn't expect an answer after a provisional one.
    if (connection.signalingState === 'have-remote-pranswer') return this.#setRemoteAnswer('answer', sdp)
    const type = connection.signalingState === 'have-local-offer' ? 'answer' : 'offer'
    await connection.setRemoteDescription({ type, sdp })
  }

  async #setRemoteAnswer(type: 'pranswer' | 'answer', sdp: string): Promise<void> {
    const connection = this.peerConnection
    const earlySdp = connection?.remoteDescription?.sdp
    if (earlySdp && findIceUsernameFragment(earlySdp) !== findIceUsernameFragment(sdp)) {
      // The description comes from another branch of a forked call. Branches may share a certificate, but browsers only
      // restart the encryption if the fingerprint changes.
      const unknownSdp = sdp.replace(/(?<=^a=fingerprint:\S+ ).*$/gm, digest => digest.replace(/\w/g, '0'))
      await connection.setRemoteDescription({ type: 'pranswer', sdp: unknownSdp })
    }
    await connection?.setRemoteDescription({ type, sdp })
  }

  /** Creates an offer or answer. Rejects if the browser has no codec in common with the remote party. */
  override async getDescription(
    ...parameters: Parameters<Web.SessionDescriptionHandler['getDescription']>
  ): ReturnType<Web.SessionDescriptionHandler['getDescription']> {
    const description = await super.getDescription(...parameters)
    if (!/^m=audio 0 /m.test(description.body)) return description
    // The library would respond with 480, as if the user were away.
    if (this.session instanceof Invitation) void this.session.reject({ statusCode: NOT_ACCEPTABLE })
    throw new Error('The browser and the remote party have no codec in common.')
  }

  /** Whether the audio connection is lost, for example because the network has changed. */
  get isConnectionLost(): boolean {
    const state = this.peerConnection?.connectionState
    return state === 'disconnected' || state === 'failed'
  }

  /** Sets whether both parties can be heard, or the remote party is on hold. */
  protected override async updateDirection(
    options: Web.SessionDescriptionHandlerOptions = {},
  ): Promise<void> {
    if (this.peerConnection?.signalingState !== 'stable') return super.updateDirection(options)
    // The library derives the direction of an offer from the last one. After both parties have put each other on hold, it
    // would never offer to send audio again.
    for (const transceiver of this.peerConnection.getTransceivers()) {
      transceiver.direction = options.hold ? 'sendonly' : 'sendrecv'
    }
  }

  /** Rolls back a rejected offer. Otherwise the call could not be changed any more. */
  async rollbackDescription(): Promise<void> {
    const connection = this.peerConnection
    if (connection?.signalingState === 'have-local-offer') {
      // After a rejected hold, Chromium would stay silent: it only plays the remote party if the last offer receives audio.
      for (const transceiver of connection.getTransceivers()) {
        transceiver.direction = transceiver.currentDirection ?? transceiver.direction
      }
      await connection.setLocalDescription()
    }
    await connection?.setLocalDescription({ type: 'rollback' })
  }
}

/** Returns the ICE username fragment (ufrag). Each branch of a forked call has its own. */
function findIceUsernameFragment(sdp = ''): string | undefined {
  return /^a=ice-ufrag:(\S+)/m.exec(sdp)?.[1]
}
