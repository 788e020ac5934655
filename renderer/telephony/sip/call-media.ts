import { Invitation, type Session, Web } from 'sip.js'
import { deployment } from '@/core/platform/deployment'

/** In milliseconds. An unreachable ICE server must not hold up a call. */
const iceGatheringTimeout = 500
const NOT_ACCEPTABLE = 488

/** The connection for one call's sound. `openMicrophone` gives what it sends. */
export class CallMedia extends Web.SessionDescriptionHandler {
  constructor(
    private readonly session: Session,
    openMicrophone: () => Promise<MediaStream>,
  ) {
    super(session.userAgent.getLogger('sip.SessionDescriptionHandler'), openMicrophone, {
      iceGatheringTimeout,
      peerConnectionConfiguration: { iceServers: deployment.iceServers },
    })
  }

  get isConnecting(): boolean {
    const state = this.peerConnection?.connectionState
    return state === 'new' || state === 'connecting'
  }

  onceConnected(listener: () => void): void {
    const connection = this.peerConnection
    const handleChange = () => {
      if (connection?.connectionState !== 'connected') return
      connection.removeEventListener('connectionstatechange', handleChange)
      listener()
    }
    connection?.addEventListener('connectionstatechange', handleChange)
  }

  /** Rejects an answer without sound: the remote party offers only codecs that the browser lacks. */
  override async getDescription(
    ...given: Parameters<Web.SessionDescriptionHandler['getDescription']>
  ): ReturnType<Web.SessionDescriptionHandler['getDescription']> {
    const description = await super.getDescription(...given)
    if (!/^m=audio 0 /m.test(description.body)) return description
    // The library would respond with 480, as if the user were away.
    if (this.session instanceof Invitation) void this.session.reject({ statusCode: NOT_ACCEPTABLE })
    throw new Error('Both sides have no codec in common.')
  }

  /** The network has changed, say: the sound needs another way. */
  get hasLostItsWay(): boolean {
    const state = this.peerConnection?.connectionState
    return state === 'disconnected' || state === 'failed'
  }

  /** Takes back an offer that was refused; without it the call could never be changed again. */
  async rollbackDescription(): Promise<void> {
    await this.peerConnection?.setLocalDescription({ type: 'rollback' })
  }
}
