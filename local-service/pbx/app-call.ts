// One call with an app: its dialog, its sound, and what the app asks for while it lasts.
import type { SeedExtension } from '../seed'
import type { Conversation, Party, Speech } from './conversation'
import { Dialog, PBX_CONTACT } from './dialog'
import { getSipDomain, type Phone } from './registrar'
import { type ArrivedRequest, createTag, type SipLine } from './sip-line'
import { getHeader, getParameter, getReason, getUri, type SipHeaders, writeAddress } from './sip-message'
import type { Sound } from './sound'

const SDP: SipHeaders[number] = ['Content-Type', 'application/sdp']
const UUID_LENGTH = 36
/** An app that closed its line without a word goes on talking, or is gone. */
const GONE_AFTER_MS = 2000

interface AppCallParts {
  callId: string
  extension: SeedExtension
  createSound: () => Sound
  /** The app wants to hand the other party over. */
  onTransfer: (request: ArrivedRequest) => void
}

export class AppCall implements Party {
  readonly number: string
  readonly name: string
  isHolding = false
  conversation: Conversation | undefined
  private readonly ending = new AbortController()
  private dialog: Dialog | undefined
  private line: SipLine | undefined
  private readonly sound: Sound
  /** What the app hears before the answer, if that comes from another branch of a forked call. */
  private otherBranch: Sound | undefined

  constructor(private readonly parts: AppCallParts) {
    this.sound = parts.createSound()
    this.number = parts.extension.number
    this.name = parts.extension.name
    this.sound.onSpeech = speech => this.conversation?.takeSpeech({ ...speech, speaker: this })
  }

  /** What the service calls the call; the realtime frames about it have the same. */
  get uuid(): string {
    return this.parts.callId.slice(0, UUID_LENGTH)
  }

  get callId(): string {
    return this.parts.callId
  }

  get gone(): AbortSignal {
    return this.ending.signal
  }

  /** The app calls. */
  async takeInvite(request: ArrivedRequest): Promise<TakenInvite> {
    this.openDialog(Dialog.answering(request, inside => void this.receive(inside)))
    request.cancelled.addEventListener('abort', () => this.end())
    const body = await this.sound.answer(request.message.body)
    const headers = [PBX_CONTACT, SDP]
    return {
      announce: async isOnOtherBranch => {
        if (!isOnOtherBranch) return request.answer(183, { headers, body })
        this.otherBranch = this.parts.createSound()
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

  /** The app is called; a status from 300 on tells why it did not pick up. */
  async ring(phone: Phone, caller: Party, options: RingOptions): Promise<number> {
    const { sound } = this
    const { callId } = this.parts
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
      // It was taken back at the moment in which the app picked up.
      void dialog.send('BYE')
      dialog.end()
    } else {
      options.onAnswer()
      await sound.accept(answer.body).catch(() => this.hangUp())
    }
    return answer.status
  }

  hear(speech: Speech): void {
    const sound = this.otherBranch ?? this.sound
    sound.hear(speech)
  }

  /** An app has no use for the digits that others press. */
  press(): void {}

  hangUp(): void {
    if (this.gone.aborted) return
    void this.dialog?.send('BYE')
    this.end()
  }

  async refer(number: string): Promise<number> {
    const referTo = `<sip:${number}@${getSipDomain(this.parts.extension)}>`
    const answer = await this.dialog?.send('REFER', [['Refer-To', referTo]])
    return answer?.status ?? 481
  }

  /** How a transfer goes that the app asked for. */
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

  /** Whether a `Replaces` means this call, as the app sees it. */
  isMeantBy(replaces: string): boolean {
    const ends = this.dialog?.ends
    return (
      ends !== undefined &&
      replaces.split(';')[0] === ends.callId &&
      getParameter(replaces, 'to-tag') === getParameter(ends.local, 'tag') &&
      getParameter(replaces, 'from-tag') === getParameter(ends.remote, 'tag')
    )
  }

  /** Without a word to the app, which knows already. */
  end(): void {
    if (this.gone.aborted) return
    this.ending.abort()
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

  private watchLine(line: SipLine): void {
    this.line = line
    line.closed.addEventListener('abort', () => this.watchSound(line), { signal: this.gone })
  }

  /** Until the app is back on another line. */
  private watchSound(lost: SipLine): void {
    if (this.gone.aborted || this.line !== lost) return
    if (this.sound.quietMs > GONE_AFTER_MS) this.end()
    else setTimeout(() => this.watchSound(lost), GONE_AFTER_MS / 4).unref()
  }

  /** The app puts the others on hold, or talks to them again. */
  private async renegotiate(request: ArrivedRequest): Promise<void> {
    const offer = request.message.body
    try {
      const body = await this.sound.answer(offer)
      this.isHolding = /^a=(sendonly|inactive)/m.test(offer)
      request.answer(200, { headers: [PBX_CONTACT, SDP], body })
    } catch {
      request.answer(488)
    }
  }

  private async receive(request: ArrivedRequest): Promise<void> {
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
        return this.parts.onTransfer(request)
      default:
        return request.answer(501)
    }
  }
}

interface TakenInvite {
  /** Lets the app hear the call before it is answered. */
  announce: (isOnOtherBranch: boolean) => Promise<void>
  pickUp: () => void
}

interface RingOptions {
  headers: SipHeaders
  /** The caller's address, if it is no SIP address of this PBX. */
  from?: string | undefined
  /** Ends the ringing. */
  signal: AbortSignal
  onRinging: () => void
  onAnswer: () => void
}
