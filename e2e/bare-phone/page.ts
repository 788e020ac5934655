// A page's script with nothing but the SIP library in it: `barePhone` registers, calls, picks up, and measures
// what comes out of the call.
import { type Invitation, Inviter, Registerer, type Session, Subscriber, UserAgent, Web } from 'sip.js'
import type { SipConnectionInfo } from '../../renderer/core/service/extensions'

class BarePhone {
  private userAgent: UserAgent | undefined
  private session: Session | undefined
  private ringing: Invitation | undefined
  private subscribers: Subscriber[] = []
  private analyser: AnalyserNode | undefined

  /** The microphone is a tone of so many hertz. */
  async register(info: SipConnectionInfo, hertz: number): Promise<void> {
    const { domain, username, password, registration_servers } = info
    const uri = UserAgent.makeURI(`sip:${username}@${domain}`)
    const microphone = async () => {
      const context = new AudioContext()
      const oscillator = new OscillatorNode(context, { frequency: hertz })
      const output = new MediaStreamAudioDestinationNode(context)
      oscillator.connect(output)
      oscillator.start()
      return output.stream
    }
    this.userAgent = new UserAgent({
      ...(uri && { uri }),
      authorizationUsername: username,
      authorizationPassword: password,
      transportOptions: { server: `wss://${registration_servers[0]?.sip_host}:7443` },
      sessionDescriptionHandlerFactory: Web.defaultSessionDescriptionHandlerFactory(microphone),
      sessionDescriptionHandlerFactoryOptions: { peerConnectionConfiguration: { iceServers: [] } },
      delegate: {
        onInvite: invitation => {
          this.ringing = invitation
        },
      },
    })
    await this.userAgent.start()
    await new Promise<void>((resolve, reject) => {
      if (!this.userAgent) return
      const requestDelegate = { onAccept: () => resolve(), onReject: reject }
      new Registerer(this.userAgent).register({ requestDelegate }).catch(reject)
    })
  }

  async call(number: string): Promise<void> {
    const target = UserAgent.makeURI(`sip:${number}@${this.userAgent?.configuration.uri.host}`)
    if (!this.userAgent || !target) throw new Error('Register first.')
    this.session = new Inviter(this.userAgent, target)
    await this.session.invite()
  }

  /** Follows these people or parking lots; a second time, it renews what it follows. */
  async watch(targets: string[]): Promise<void> {
    const { userAgent } = this
    if (!userAgent) throw new Error('Register first.')
    if (this.subscribers.length === 0) {
      this.subscribers = targets.flatMap(target => {
        const uri = UserAgent.makeURI(`sip:${target}@${userAgent.configuration.uri.host}`)
        return uri ? new Subscriber(userAgent, uri, 'dialog') : []
      })
    }
    const notices = this.subscribers.map(
      subscriber =>
        new Promise<void>(resolve => {
          subscriber.delegate = { onNotify: notice => void notice.accept().then(resolve) }
        }),
    )
    for (const subscriber of this.subscribers) await subscriber.subscribe()
    await Promise.all(notices)
  }

  isRinging(): boolean {
    return this.ringing !== undefined
  }

  async pickUp(): Promise<void> {
    this.session = this.ringing
    await this.ringing?.accept()
  }

  /** The loudest frequency of the received track; nothing while it is silent. */
  async measure(): Promise<number | undefined> {
    const analyser = this.analyser ?? this.listen()
    if (!analyser) return undefined
    this.analyser = analyser
    const levels = new Float32Array(analyser.frequencyBinCount)
    analyser.getFloatFrequencyData(levels)
    const loudest = Math.max(...levels)
    const step = analyser.context.sampleRate / analyser.fftSize
    return loudest > -60 ? Math.round(levels.indexOf(loudest) * step) : undefined
  }

  /** What arrived of the other side's sound since the call began. */
  async countSound(): Promise<{ packets: number; lost: number; concealedMs: number }> {
    const report = [...((await this.connection?.getStats())?.values() ?? [])]
    const {
      packetsReceived,
      packetsLost,
      concealedSamples,
      silentConcealedSamples,
      totalSamplesReceived,
      totalSamplesDuration,
    } = report.find(entry => entry.type === 'inbound-rtp') ?? {}
    const samplesAMs = totalSamplesReceived / totalSamplesDuration / 1000
    return {
      packets: packetsReceived,
      lost: packetsLost,
      concealedMs: (concealedSamples - silentConcealedSamples) / samplesAMs,
    }
  }

  private get connection(): RTCPeerConnection | undefined {
    const handler = this.session?.sessionDescriptionHandler
    return handler instanceof Web.SessionDescriptionHandler ? handler.peerConnection : undefined
  }

  private listen(): AnalyserNode | undefined {
    const track = this.connection?.getReceivers()[0]?.track
    if (!track) return undefined
    const stream = new MediaStream([track])
    // Chromium decodes a received track only while an element plays it.
    Object.assign(new Audio(), { srcObject: stream, muted: true }).play()
    const context = new AudioContext()
    const analyser = new AnalyserNode(context, { fftSize: 4096 })
    new MediaStreamAudioSourceNode(context, { mediaStream: stream }).connect(analyser)
    return analyser
  }
}

declare global {
  interface Window {
    barePhone: BarePhone
  }
}

window.barePhone = new BarePhone()
