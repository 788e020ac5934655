// The audio connection to an app. It converts between WebRTC and telephone audio packets.
import { RTCPeerConnection, RTCRtpCodecParameters, RtpHeader, RtpPacket } from 'werift'
import type { AudioPacket } from './conversation'
import { SAMPLES_A_SECOND } from './tones'

const PCMU = new RTCRtpCodecParameters({
  mimeType: 'audio/PCMU',
  clockRate: SAMPLES_A_SECOND,
  channels: 1,
  payloadType: 0,
})

/** Each call has its own port, so all PBXs can use this address. */
const ADDRESS = '127.0.0.1'

/** The simulated network for all audio. */
export interface SimulatedNetwork {
  /** Whether all packets are dropped. */
  isPaused: boolean
}

export class AudioConnection {
  /** Called with each audio packet from the app. */
  onAudio: (packet: Omit<AudioPacket, 'speaker'>) => void = () => {}

  private readonly peer: RTCPeerConnection
  private readonly transceiver: ReturnType<RTCPeerConnection['addTransceiver']>
  private speaker: unknown
  private lastSentAt = 0
  private lastReceivedAt = Number.NEGATIVE_INFINITY

  constructor(private readonly network: SimulatedNetwork) {
    this.peer = new RTCPeerConnection({
      codecs: { audio: [PCMU], video: [] },
      iceServers: [],
      // The app searches for a connection and the PBX only waits at its address. So the PBX doesn't need to resolve the
      // names that browsers use instead of local addresses.
      iceLite: true,
      iceUseIpv4: false,
      iceUseIpv6: false,
      iceAdditionalHostAddresses: [ADDRESS],
      iceInterfaceAddresses: { udp4: ADDRESS },
    })
    this.transceiver = this.peer.addTransceiver('audio', { direction: 'sendrecv' })
    this.transceiver.onTrack.subscribe(track => {
      track.onReceiveRtp.subscribe(({ header, payload }) => {
        if (network.isPaused) return
        this.lastReceivedAt = performance.now()
        this.onAudio({ sequence: header.sequenceNumber, timestamp: header.timestamp, payload })
      })
    })
  }

  /** The time since the app's last packet, in milliseconds. */
  get quietMs(): number {
    return performance.now() - this.lastReceivedAt
  }

  async offer(): Promise<string> {
    await this.peer.setLocalDescription(await this.peer.createOffer())
    return this.getDescription()
  }

  /** Responds to an offer, also during a call. */
  async answer(offer: string): Promise<string> {
    // werift ignores candidates if an earlier offer was lost, because it compares their generation with its own count.
    const sdpWithoutGenerations = offer.replaceAll(/ generation \d+/g, '')
    await this.peer.setRemoteDescription({ type: 'offer', sdp: sdpWithoutGenerations })
    const { sdp } = await this.peer.createAnswer()
    // The app must start the encryption, because the PBX doesn't know when the connection is ready.
    await this.peer.setLocalDescription({
      type: 'answer',
      sdp: sdp.replace('a=setup:active', 'a=setup:passive'),
    })
    return this.getDescription()
  }

  accept(answer: string): Promise<void> {
    return this.peer.setRemoteDescription({ type: 'answer', sdp: answer })
  }

  send({ speaker, sequence, timestamp, payload }: AudioPacket): void {
    if (this.network.isPaused) return
    const now = performance.now()
    if (speaker !== this.speaker) {
      // The timestamps must continue when the speaker changes.
      const elapsedSamples = Math.round(((now - this.lastSentAt) * SAMPLES_A_SECOND) / 1000)
      this.transceiver.sender.replaceRTP({
        sequenceNumber: sequence - 1,
        timestamp: timestamp - elapsedSamples,
      })
      this.speaker = speaker
    }
    this.lastSentAt = now
    const header = new RtpHeader({ sequenceNumber: sequence, timestamp, payloadType: PCMU.payloadType })
    void this.transceiver.sender.sendRtp(new RtpPacket(header, payload))
  }

  close(): void {
    void this.peer.close()
  }

  private getDescription(): string {
    const sdp = this.peer.localDescription?.sdp ?? ''
    // Browsers only accept this line in the session part of the description.
    return sdp.replace('a=ice-lite\r\n', '').replace('m=audio', 'a=ice-lite\r\nm=audio')
  }
}
