// A softphone for tests: the app's own SIP library, with a line of computed tones in the place of a browser's sound.
import {
  type Core,
  type Invitation,
  Inviter,
  Registerer,
  type Session,
  type SessionDescriptionHandler,
  type SessionDescriptionHandlerModifier,
  SessionState,
  type URI,
  UserAgent,
} from 'sip.js'
import { expect } from 'vitest'
import { RTCPeerConnection, RTCRtpCodecParameters, RtpHeader, RtpPacket } from 'werift'
import WebSocket from 'ws'
import type { SipConnectionInfo } from '@/core/service/extensions'
import type { LocalService } from '../service'
import { createTone, cutTone, measureTone, PACKET_MS, PACKET_SAMPLES } from './tones'

type IncomingResponse = Core.IncomingResponse

/** The library takes the browser's socket, which would not trust the PBX's certificate. */
class TrustingWebSocket extends WebSocket {
  constructor(url: string, protocol: string) {
    super(url, protocol, { rejectUnauthorized: false })
  }
}

const HEARD_PACKETS = 15

class TestSound implements SessionDescriptionHandler {
  private readonly peer = new RTCPeerConnection({
    codecs: {
      audio: [
        new RTCRtpCodecParameters({ mimeType: 'audio/PCMU', clockRate: 8000, channels: 1, payloadType: 0 }),
      ],
      video: [],
    },
    iceServers: [],
    iceUseIpv4: false,
    iceUseIpv6: false,
    iceAdditionalHostAddresses: ['127.0.0.1'],
  })
  private readonly transceiver = this.peer.addTransceiver('audio')
  private readonly clock: NodeJS.Timeout
  private heard: Buffer[] = []
  private sequence = 0

  constructor(tone: Buffer) {
    this.transceiver.onTrack.subscribe(track => {
      track.onReceiveRtp.subscribe(({ payload }) => {
        this.heard = [...this.heard, payload].slice(-HEARD_PACKETS)
      })
    })
    this.clock = setInterval(() => {
      const timestamp = this.sequence++ * PACKET_SAMPLES
      const header = new RtpHeader({ sequenceNumber: this.sequence, timestamp, payloadType: 0 })
      void this.transceiver.sender.sendRtp(new RtpPacket(header, cutTone(tone, timestamp)))
    }, PACKET_MS)
  }

  hears(hertz: number): boolean {
    return measureTone(Buffer.concat(this.heard), hertz) > 0.3
  }

  async getDescription(_options?: object, modifiers: SessionDescriptionHandlerModifier[] = []) {
    const isAnswer = this.peer.signalingState === 'have-remote-offer'
    await this.peer.setLocalDescription(await (isAnswer ? this.peer.createAnswer() : this.peer.createOffer()))
    let description: RTCSessionDescriptionInit = {
      type: isAnswer ? 'answer' : 'offer',
      sdp: this.peer.localDescription?.sdp ?? '',
    }
    for (const modify of modifiers) description = await modify(description)
    return { body: description.sdp ?? '', contentType: 'application/sdp' }
  }

  async setDescription(sdp: string): Promise<void> {
    const type = this.peer.signalingState === 'have-local-offer' ? 'answer' : 'offer'
    await this.peer.setRemoteDescription({ type, sdp })
  }

  hasDescription = (contentType: string) => contentType === 'application/sdp'
  sendDtmf = () => false

  close(): void {
    clearInterval(this.clock)
    void this.peer.close()
  }
}

export class TestPhone {
  /** What rang here, the oldest first. */
  readonly invitations: Invitation[] = []
  private readonly registerer: Registerer

  private constructor(
    private readonly userAgent: UserAgent,
    private readonly domain: string,
  ) {
    this.registerer = new Registerer(userAgent)
    userAgent.delegate = {
      onInvite: invitation => {
        this.invitations.push(invitation)
        void invitation.progress()
      },
    }
  }

  /** On the person's first line; in its calls it speaks a tone of so many hertz. */
  static async connect(service: LocalService, username: string, hertz = 0): Promise<TestPhone> {
    Object.assign(globalThis, { WebSocket: TrustingWebSocket })
    const headers = { Authorization: `Bearer ${service.people.signIn(username).access}` }
    const ask = async (path: string) => (await fetch(service.apiUrl + path, { headers })).json()
    const { results } = await ask('/extensions/')
    const info: SipConnectionInfo = await ask(`/extensions/${results[0].id}/sip-connection-info/`)
    const tone = createTone(hertz ? [hertz] : [])
    const userAgent = new UserAgent({
      uri: toUri(`sip:${info.username}@${info.domain}`),
      authorizationUsername: info.username,
      authorizationPassword: info.password,
      transportOptions: { server: `wss://${info.registration_servers[0]?.sip_host}:7443` },
      sessionDescriptionHandlerFactory: () => new TestSound(tone),
      sendInitialProvisionalResponse: false,
      logBuiltinEnabled: false,
    })
    await userAgent.start()
    return new TestPhone(userAgent, info.domain)
  }

  /** `Registered`, or why not. */
  async register(): Promise<string> {
    return new Promise((resolve, reject) => {
      this.registerer.stateChange.addListener(state => resolve(state))
      const onReject = ({ message }: IncomingResponse) => resolve(message.reasonPhrase ?? '')
      this.registerer.register({ requestDelegate: { onReject } }).catch(reject)
    })
  }

  /** Dials; the status is the final answer's. */
  call(number: string, headers: string[] = []): { session: Inviter; status: Promise<number> } {
    const session = new Inviter(this.userAgent, this.at(number), { extraHeaders: headers })
    const status = new Promise<number>((resolve, reject) => {
      const report = ({ message }: IncomingResponse) => resolve(message.statusCode ?? 0)
      session.invite({ requestDelegate: { onAccept: report, onReject: report } }).catch(reject)
    })
    return { session, status }
  }

  /** Answers what rings, as soon as something does. */
  async pickUp(): Promise<Invitation> {
    await until(() => this.invitations.some(({ state }) => state === SessionState.Initial))
    const ringing = this.invitations.find(({ state }) => state === SessionState.Initial)
    await ringing?.accept()
    if (!ringing) throw new Error('It stopped ringing.')
    return ringing
  }

  /** Asks the PBX for a transfer, and gives the answer's status. */
  transfer(session: Session, target: string | Session): Promise<number> {
    return new Promise((resolve, reject) => {
      const report = ({ message }: IncomingResponse) => resolve(message.statusCode ?? 0)
      const requestDelegate = { onAccept: report, onReject: report }
      session.refer(typeof target === 'string' ? this.at(target) : target, { requestDelegate }).catch(reject)
    })
  }

  at(user: string): URI {
    return toUri(`sip:${user}@${this.domain}`)
  }

  stop(): Promise<void> {
    return this.userAgent.stop()
  }
}

/** Holds the call, or resumes it; gives the answer's status. */
export function hold(session: Session, direction: 'sendonly' | 'sendrecv'): Promise<number> {
  return new Promise((resolve, reject) => {
    const report = ({ message }: IncomingResponse) => resolve(message.statusCode ?? 0)
    const turn: SessionDescriptionHandlerModifier = async ({ type, sdp = '' }) => ({
      type,
      sdp: sdp.replace(/a=(sendrecv|sendonly|recvonly|inactive)/, `a=${direction}`),
    })
    const requestDelegate = { onAccept: report, onReject: report }
    session.invite({ requestDelegate, sessionDescriptionHandlerModifiers: [turn] }).catch(reject)
  })
}

/** Whether a tone of so many hertz comes out of the phone. */
export function hears(session: Session, hertz: number): boolean {
  const sound = session.sessionDescriptionHandler
  return sound instanceof TestSound && sound.hears(hertz)
}

export async function until(isTrue: () => boolean): Promise<void> {
  await expect.poll(isTrue, { timeout: 3000, interval: 20 }).toBe(true)
}

function toUri(text: string): URI {
  const uri = UserAgent.makeURI(text)
  if (!uri) throw new Error(`${text} is no address.`)
  return uri
}
