// A call between the PBX and an app: its SIP dialog, its audio and the app's requests.
import type { SeedExtension } from '../seed'
import type { AudioConnection } from './audio-connection'
import type { AudioPacket, Conversation, ConversationParty } from './conversation'
import { Dialog, PBX_CONTACT } from './dialog'
import { getSipDomain, type RegisteredApp } from './registrar'
import { createTag, type ReceivedSipRequest, type SipConnection } from './sip-connection'
import { getHeader, getParameter, getReason, getUri, type SipHeaders, writeAddress } from './sip-message'

const SDP: SipHeaders[number] = ['Content-Type', 'application/sdp']
const UUID_LENGTH = 36
/** After this time without audio, an app whose connection was closed counts as gone. */
const SILENCE_TIMEOUT_MS = 2000

interface AppCallOptions {
  callId: string
  extension: SeedExtension
  createSound: () => AudioConnection
  /** Called when the app requests a transfer. */
  onTransfer: (request: ReceivedSipRequest) => void
}

export class AppCall implements ConversationParty {
  readonly number: string
  readonly name: string
  isHolding = false
  conversation: Conversation | undefined
  private readonly endController = new AbortController()
  private dialog: Dialog | undefined
  private line: SipConnection | undefined
  private readonly sound: AudioConnection
  /** The audio before the call is answered, if it comes from another branch of a forked call. */
  private otherBranch: AudioConnection | undefined

  constructor(private readonly options: AppCallOptions) {
    this.sound = options.createSound()
    this.number = options.extension.number
    this.name = options.extension.name
    this.sound.onSpeech = speech => this.conversation?.takeSpeech({ ...speech, speaker: this })
  }

  /** The uuid of the call, which the realtime events also contain. */
  get uuid(): string {
    return this.options.callId.slice(0, UUID_LENGTH)
  }

  get callId(): string {
    return this.options.callId
  }

  get gone(): AbortSignal {
    return this.endController.signal
  }

  /** Handles an INVITE from the app. */
  async takeInvite(request: ReceivedSipRequest): Promise<AcceptedInvite> {
    this.openDialog(Dialog.answering(request, inside => void this.receive(inside)))
    request.cancelled.addEventListener('abort', () => this.end())
    const body = await this.sound.answer(request.message.body)
    const headers = [PBX_CONTACT, SDP]
    return {
      announce: async isOnOtherBranch => {
        if (!isOnOtherBranch) return request.answer(183, { headers, body })
        this.otherBranch = this.options.createSound()
        const otherBody = await this.otherBranch.answer(request.message.body)
        request.answer(183, { headers, body: otherBody }, createTag())
      },
      pickUp: () => {
        this.otherBranch?.close()
        this.otherBranch = undefined
        request.answer(200, { headers, body })
      },
    }
  }

  /** Calls the app. Resolves to the status of its final response. */
  async ring(phone: RegisteredApp, caller: ConversationParty, options: RingOptions): Promise<number> {
    const { sound } = this
    const { callId } = this.options
    const from = options.from ?? `sip:${caller.number}@${getSipDomain(phone.extension)}`
    const local = `${writeAddress(caller.name, from)};tag=${createTag()}`
    const body = await sound.offer()
    if (options.signal.aborted) this.end()
    if (this.gone.aborted) return 487
    options.signal.addEventListener('abort', () => {
      if (!this.dialog) this.end()
    })
    const answer = await phone.line.request(
      {
        method: 'INVITE',
        uri: phone.contact,
        headers: [
          ['From', local],
          ['To', `<${phone.contact}>`],
          ['Call-ID', callId],
          ['CSeq', '1 INVITE'],
          PBX_CONTACT,
          ...options.headers,
          SDP,
        ],
        body,
      },
      {
        signal: options.signal,
        onProgress: ({ status }) => {
          if (status === 180) options.onRinging()
        },
      },
    )
    if (answer.status >= 300) {
      this.end()
      return answer.status
    }
    const target = getUri(getHeader(answer, 'Contact'))
    const ends = { callId, local, remote: getHeader(answer, 'To'), target, sequence: 1 }
    const dialog = this.openDialog(new Dialog(phone.line, ends, request => void this.receive(request)))
    dialog.acknowledge()
    if (this.gone.aborted) {
      // The call was cancelled at the moment when the app answered it.
      void dialog.send('BYE')
      dialog.end()
    } else {
      options.onAnswer()
      await sound.accept(answer.body).catch(() => this.hangUp())
    }
    return answer.status
  }

  hear(speech: AudioPacket): void {
    const sound = this.otherBranch ?? this.sound
    sound.hear(speech)
  }

  /** Apps ignore keypad tones. */
  press(): void {}

  hangUp(): void {
    if (this.gone.aborted) return
    void this.dialog?.send('BYE')
    this.end()
  }

  async refer(number: string): Promise<number> {
    const referTo = `<sip:${number}@${getSipDomain(this.options.extension)}>`
    const answer = await this.dialog?.send('REFER', [['Refer-To', referTo]])
    return answer?.status ?? 481
  }

  /** Reports the status of a transfer that the app has requested. */
  reportTransfer(status: number): void {
    if (this.gone.aborted) return
    void this.dialog?.send(
      'NOTIFY',
      [
        ['Event', 'refer'],
        ['Subscription-State', status < 200 ? 'active;expires=60' : 'terminated;reason=noresource'],
        ['Content-Type', 'message/sipfrag;version=2.0'],
      ],
      `SIP/2.0 ${status} ${getReason(status)}`,
    )
  }

  /** Returns whether a `Replaces` header refers to this call. */
  isMeantBy(replaces: string): boolean {
    const ends = this.dialog?.ends
    return (
      ends !== undefined &&
      replaces.split(';')[0] === ends.callId &&
      getParameter(replaces, 'to-tag') === getParameter(ends.local, 'tag') &&
      getParameter(replaces, 'from-tag') === getParameter(ends.remote, 'tag')
    )
  }

  /** Ends the call without notifying the app. */
  end(): void {
    if (this.gone.aborted) return
    this.endController.abort()
    this.dialog?.end()
    this.sound.close()
    this.otherBranch?.close()
    this.conversation?.leave(this)
  }

  private openDialog(dialog: Dialog): Dialog {
    this.dialog = dialog
    this.watchLine(dialog.line)
    return dialog
  }

  private watchLine(line: SipConnection): void {
    this.line = line
    line.closed.addEventListener('abort', () => this.watchSound(line), { signal: this.gone })
  }

  /** Ends the call if there is no audio for a while, unless the app reconnects. */
  private watchSound(lostLine: SipConnection): void {
    if (this.gone.aborted || this.line !== lostLine) return
    if (this.sound.quietMs > SILENCE_TIMEOUT_MS) this.end()
    else setTimeout(() => this.watchSound(lostLine), SILENCE_TIMEOUT_MS / 4).unref()
  }

  /** Handles a re-INVITE: the app holds or resumes the call, or changes its audio. */
  private async renegotiate(request: ReceivedSipRequest): Promise<void> {
    const offer = request.message.body
    try {
      const body = await this.sound.answer(offer)
      this.isHolding = /^a=(sendonly|inactive)/m.test(offer)
      request.answer(200, { headers: [PBX_CONTACT, SDP], body })
    } catch {
      request.answer(488)
    }
  }

  private async receive(request: ReceivedSipRequest): Promise<void> {
    if (request.line !== this.line) this.watchLine(request.line)
    const { method, body } = request.message
    switch (method) {
      case 'BYE':
        request.answer(200)
        return this.end()
      case 'INVITE':
        return this.renegotiate(request)
      case 'INFO':
        request.answer(200)
        return this.conversation?.getOther(this)?.press(/Signal=\s*(\S)/.exec(body)?.[1] ?? '')
      case 'REFER':
        return this.options.onTransfer(request)
      default:
        return request.answer(501)
    }
  }
}

interface AcceptedInvite {
  /** Sends audio to the app before the call is answered. */
  announce: (isOnOtherBranch: boolean) => Promise<void>
  pickUp: () => void
}

interface RingOptions {
  headers: SipHeaders
  /** The caller's address, if it isn't a SIP address of this PBX. */
  from?: string | undefined
  /** Aborting it stops the ringing. */
  signal: AbortSignal
  onRinging: () => void
  onAnswer: () => void
}
