// A softphone for tests. It uses the same SIP library as the app, and generated tones instead of a browser's audio.
import {
  type Core,
  type Invitation,
  Inviter,
  Registerer,
  type Session,
  type SessionDescriptionHandler,
  type SessionDescriptionHandlerModifier,
  SessionState,
  Subscriber,
  type URI,
  UserAgent,
} from 'sip.js'
import { afterEach, beforeEach, expect, vi } from 'vitest'
import { RTCPeerConnection, RTCRtpCodecParameters, RtpHeader, RtpPacket } from 'werift'
import WebSocket from 'ws'
import type { SipConnectionInfo } from '@/core/service/extensions'
import { type LocalService, startLocalService } from '../service'
import { getRandomLoopbackAddress } from './loopback'
import { createTone, getTonePacket, PACKET_MS, PACKET_SAMPLES, ToneDetector } from './tones'

type IncomingResponse = Core.IncomingResponse

/** Accepts the self-signed certificate of the PBX. The library uses the global `WebSocket`. */
class TrustingWebSocket extends WebSocket {
  constructor(url: string, protocol: string) {
    super(url, protocol, { rejectUnauthorized: false })
  }
}

class TestAudio implements SessionDescriptionHandler {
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
  readonly toneDetector = new ToneDetector()
  private readonly packetTimer: NodeJS.Timeout
  private sequence = 0

  constructor(tone: Buffer) {
    this.transceiver.onTrack.subscribe(track => {
      track.onReceiveRtp.subscribe(({ payload }) => this.toneDetector.addPacket(payload))
    })
    this.packetTimer = setInterval(() => {
      const timestamp = this.sequence++ * PACKET_SAMPLES
      const header = new RtpHeader({ sequenceNumber: this.sequence, timestamp, payloadType: 0 })
      void this.transceiver.sender.sendRtp(new RtpPacket(header, getTonePacket(tone, timestamp)))
    }, PACKET_MS)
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
    clearInterval(this.packetTimer)
    void this.peer.close()
  }
}

class TestPhone {
  /** All received calls, the oldest first. */
  readonly invitations: Invitation[] = []
  /** Whether it rejects calls without ringing. */
  isBusy = false
  private readonly registerer: Registerer

  private constructor(
    private readonly userAgent: UserAgent,
    private readonly domain: string,
    readonly hertz: number,
  ) {
    this.registerer = new Registerer(userAgent)
    userAgent.delegate = {
      onInvite: invitation => {
        this.invitations.push(invitation)
        void (this.isBusy ? invitation.reject({ statusCode: 486 }) : invitation.progress())
      },
    }
  }

  /** Connects a phone for the user's first extension. It sends a tone of this frequency during calls. */
  static async connect(
    service: LocalService,
    username: string,
    hertz = 0,
    password?: string,
  ): Promise<TestPhone> {
    Object.assign(globalThis, { WebSocket: TrustingWebSocket })
    const headers = { Authorization: `Bearer ${service.accounts.signIn(username).access}` }
    const fetchJson = async (path: string) => (await fetch(service.apiUrl + path, { headers })).json()
    const { results } = await fetchJson('/extensions/')
    const info: SipConnectionInfo = await fetchJson(`/extensions/${results[0].id}/sip-connection-info/`)
    const tone = createTone(hertz ? [hertz] : [])
    const userAgent = new UserAgent({
      uri: toUri(`sip:${info.username}@${info.domain}`),
      authorizationUsername: info.username,
      authorizationPassword: password ?? info.password,
      transportOptions: { server: `wss://${info.registration_servers[0]?.sip_host}:7443` },
      sessionDescriptionHandlerFactory: () => new TestAudio(tone),
      sendInitialProvisionalResponse: false,
      gracefulShutdown: false,
      logBuiltinEnabled: false,
    })
    await userAgent.start()
    return new TestPhone(userAgent, info.domain, hertz)
  }

  /** Resolves to `OK` or the reason of the rejection. */
  register(): Promise<string> {
    return new Promise((resolve, reject) => {
      const handleResponse = ({ message }: IncomingResponse) => resolve(message.reasonPhrase ?? '')
      this.registerer
        .register({ requestDelegate: { onAccept: handleResponse, onReject: handleResponse } })
        .catch(reject)
    })
  }

  /** Calls a number. `status` is that of the final response. */
  call(number: string, headers: string[] = []): { session: Inviter; status: Promise<number> } {
    const session = new Inviter(this.userAgent, this.toSipUri(number), { extraHeaders: headers })
    const status = new Promise<number>((resolve, reject) => {
      const handleResponse = ({ message }: IncomingResponse) => resolve(message.statusCode ?? 0)
      session
        .invite({ requestDelegate: { onAccept: handleResponse, onReject: handleResponse } })
        .catch(reject)
    })
    return { session, status }
  }

  /** Answers the next incoming call. */
  async pickUp(): Promise<Invitation> {
    await until(() => this.invitations.some(({ state }) => state === SessionState.Initial))
    const ringing = this.invitations.find(({ state }) => state === SessionState.Initial)
    await ringing?.accept()
    if (!ringing) throw new Error('It stopped ringing.')
    return ringing
  }

  /** Requests a transfer from the PBX. Resolves to the status of the response. */
  transfer(session: Session, target: string | Session): Promise<number> {
    return new Promise((resolve, reject) => {
      const handleResponse = ({ message }: IncomingResponse) => resolve(message.statusCode ?? 0)
      const requestDelegate = { onAccept: handleResponse, onReject: handleResponse }
      session
        .refer(typeof target === 'string' ? this.toSipUri(target) : target, { requestDelegate })
        .catch(reject)
    })
  }

  /** Collects the reports of the PBX about transfers of this call. */
  collectTransferReports(session: Session): string[] {
    const reports: string[] = []
    session.delegate = {
      onNotify: notification => {
        reports.push(notification.request.body)
        void notification.accept()
      },
    }
    return reports
  }

  /** Collects the states that the PBX reports for a parking lot or the uuid of an extension. */
  async watch(target: string): Promise<string[]> {
    const states: string[] = []
    const subscriber = new Subscriber(this.userAgent, this.toSipUri(target), 'dialog')
    subscriber.delegate = {
      onNotify: notification => {
        states.push(/<state>(.*)<\/state>/.exec(notification.request.body)?.[1] ?? '')
        void notification.accept()
      },
    }
    await subscriber.subscribe()
    return states
  }

  private toSipUri(user: string): URI {
    return toUri(`sip:${user}@${this.domain}`)
  }

  /** Disconnects without notice, like a closed page. */
  stop(): Promise<void> {
    for (const session of Object.values(this.userAgent._sessions)) session.sessionDescriptionHandler?.close()
    return this.userAgent.stop()
  }
}

/** Starts a separate local service with a PBX for each test of a file, and creates phones for its users. */
export function startPbxForEachTest() {
  let running: LocalService
  let phones: TestPhone[]

  vi.setConfig({ testTimeout: 20_000 })
  beforeEach(async () => {
    running = await startLocalService({ pbxHost: getRandomLoopbackAddress() })
    phones = []
  })
  afterEach(async () => {
    await Promise.all(phones.map(phone => phone.stop()))
    await running.stop()
  })

  async function connect(username: string, hertz?: number, password?: string): Promise<TestPhone> {
    const phone = await TestPhone.connect(running, username, hertz, password)
    phones.push(phone)
    return phone
  }

  return {
    getService: () => running,
    connect,
    /** Connects and registers a phone that sends a tone of this frequency during calls. */
    async register(username: string, hertz = 0): Promise<TestPhone> {
      const phone = await connect(username, hertz)
      expect(await phone.register()).toBe('OK')
      return phone
    },
  }
}

/** Connects two phones and waits until both hear each other. */
export async function establishTestCall(caller: TestPhone, number: string, callee: TestPhone) {
  const { session, status } = caller.call(number)
  const invitation = await callee.pickUp()
  expect(await status).toBe(200)
  await until(() => hearsFrequency(session, callee.hertz) && hearsFrequency(invitation, caller.hertz))
  return [session, invitation] as const
}

/** Holds or resumes the call. Resolves to the status of the response. */
export function hold(session: Session, direction: 'sendonly' | 'sendrecv'): Promise<number> {
  return new Promise((resolve, reject) => {
    const handleResponse = ({ message }: IncomingResponse) => resolve(message.statusCode ?? 0)
    const setDirection: SessionDescriptionHandlerModifier = async ({ type, sdp = '' }) => ({
      type,
      sdp: sdp.replace(/a=(sendrecv|sendonly|recvonly|inactive)/, `a=${direction}`),
    })
    const requestDelegate = { onAccept: handleResponse, onReject: handleResponse }
    session.invite({ requestDelegate, sessionDescriptionHandlerModifiers: [setDirection] }).catch(reject)
  })
}

/** Returns whether the phone currently receives a tone of this frequency. */
export function hearsFrequency(session: Session, hertz: number): boolean {
  const audio = session.sessionDescriptionHandler
  return audio instanceof TestAudio && audio.toneDetector.hears(hertz)
}

export function hasSessionEnded(session: Session | undefined): boolean {
  return session?.state === SessionState.Terminated
}

export async function until(isTrue: () => boolean): Promise<void> {
  await expect.poll(isTrue, { timeout: 8000, interval: 20 }).toBe(true)
}

function toUri(text: string): URI {
  const uri = UserAgent.makeURI(text)
  if (!uri) throw new Error(`${text} is no address.`)
  return uri
}
