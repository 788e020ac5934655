// This side's end of an app's sound: WebRTC down to the packets of a telephone line.
import { RTCPeerConnection, RTCRtpCodecParameters, RtpHeader, RtpPacket } from 'werift'
import type { Speech } from './conversation'
import { SAMPLES_A_SECOND } from './tones'

const PCMU = new RTCRtpCodecParameters({
  mimeType: 'audio/PCMU',
  clockRate: SAMPLES_A_SECOND,
  channels: 1,
  payloadType: 0,
})

/** What everybody's sound goes through. */
export interface Network {
  /** The one address of this side. */
  host: string
  /** Nothing arrives. */
  isPaused: boolean
}

export class Sound {
  /** Takes what the app says. */
  onSpeech: (speech: Omit<Speech, 'speaker'>) => void = () => {}

  private readonly peer: RTCPeerConnection
  private readonly transceiver: ReturnType<RTCPeerConnection['addTransceiver']>
  private speaker: unknown
  private spokeAt = 0
  private heardAt = Number.NEGATIVE_INFINITY

  constructor(private readonly network: Network) {
    const { host } = network
    this.peer = new RTCPeerConnection({
      codecs: { audio: [PCMU], video: [] },
      iceServers: [],
      // The app looks for the way and this side waits at its one address: so it never needs to resolve the
      // names behind which a browser hides its own.
      iceLite: true,
      iceUseIpv4: false,
      iceUseIpv6: false,
      iceAdditionalHostAddresses: [host],
      iceInterfaceAddresses: { udp4: host },
    })
    this.transceiver = this.peer.addTransceiver('audio', { direction: 'sendrecv' })
    this.transceiver.onTrack.subscribe(track => {
      track.onReceiveRtp.subscribe(({ header, payload }) => {
        if (network.isPaused) return
        this.heardAt = performance.now()
        this.onSpeech({ sequence: header.sequenceNumber, timestamp: header.timestamp, payload })
      })
    })
  }

  /** How long the app has sent nothing, in milliseconds. */
  get quietMs(): number {
    return performance.now() - this.heardAt
  }

  async offer(): Promise<string> {
    await this.peer.setLocalDescription(await this.peer.createOffer())
    return this.describe()
  }

  /** Also for the further offers of a call that lasts. */
  async answer(offer: string): Promise<string> {
    await this.peer.setRemoteDescription({ type: 'offer', sdp: offer })
    const { sdp } = await this.peer.createAnswer()
    // The app begins the encryption, once it has found the way: this side would have to guess when.
    await this.peer.setLocalDescription({
      type: 'answer',
      sdp: sdp.replace('a=setup:active', 'a=setup:passive'),
    })
    return this.describe()
  }

  accept(answer: string): Promise<void> {
    return this.peer.setRemoteDescription({ type: 'answer', sdp: answer })
  }

  hear({ speaker, sequence, timestamp, payload }: Speech): void {
    if (this.network.isPaused) return
    const now = performance.now()
    if (speaker !== this.speaker) {
      // The listener's clock goes on, whoever speaks.
      const passed = Math.round(((now - this.spokeAt) * SAMPLES_A_SECOND) / 1000)
      this.transceiver.sender.replaceRTP({ sequenceNumber: sequence - 1, timestamp: timestamp - passed })
      this.speaker = speaker
    }
    this.spokeAt = now
    const header = new RtpHeader({ sequenceNumber: sequence, timestamp, payloadType: PCMU.payloadType })
    void this.transceiver.sender.sendRtp(new RtpPacket(header, payload))
  }

  close(): void {
    void this.peer.close()
  }

  private describe(): string {
    const sdp = this.peer.localDescription?.sdp ?? ''
    // Browsers read this line only where it is about the whole session.
    return sdp.replace('a=ice-lite\r\n', '').replace('m=audio', 'a=ice-lite\r\nm=audio')
  }
}
