// A call between the PBX and an app: its SIP dialog, its audio and the app's requests.
import { setTimeout as wait } from 'node:timers/promises'
import type { SeedExtension } from '../seed'
import type { AudioConnection } from './audio-connection'
import type { AudioPacket, Conversation, ConversationParty } from './conversation'
import { Dialog, PBX_CONTACT_HEADER, SDP_HEADER } from './dialog'
import { getSipDomain, type RegisteredApp } from './registrar'
import { createTag, type ReceivedSipRequest, type SipConnection } from './sip-connection'
import {
  getHeader,
  getParameter,
  getReasonPhrase,
  getUri,
  type SipHeaderList,
  writeAddress,
} from './sip-message'

const UUID_LENGTH = 36
/** After this time without audio, an app whose connection was closed counts as gone. */
const SILENCE_TIMEOUT_MS = 2000

interface AppCallOptions {
  callId: string
  extension: SeedExtension
  createAudio: () => AudioConnection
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
  private connection: SipConnection | undefined
  private readonly audio: AudioConnection
  /** The audio before the call is answered, if it comes from another branch of a forked call. */
  private otherBranch: AudioConnection | undefined

  constructor(private readonly options: AppCallOptions) {
    this.audio = options.createAudio()
    this.number = options.extension.number
    this.name = options.extension.name
    this.audio.onAudio = packet => this.conversation?.relayAudio({ ...packet, speaker: this })
  }

  /** The uuid of the call, which the realtime events also contain. */
  get uuid(): string {
    return this.options.callId.slice(0, UUID_LENGTH)
  }

  get callId(): string {
    return this.options.callId
  }

  get endSignal(): AbortSignal {
    return this.endController.signal
  }

  /** Handles an INVITE from the app. */
  async handleInvite(request: ReceivedSipRequest): Promise<AcceptedInvite> {
    this.openDialog(Dialog.createFromRequest(request, nextRequest => void this.receive(nextRequest)))
    request.canceled.addEventListener('abort', () => this.end())
    const body = await this.audio.answer(request.message.body)
    const headers = [PBX_CONTACT_HEADER, SDP_HEADER]
    return {
      announce: async isOnOtherBranch => {
        if (!isOnOtherBranch) return request.respond(183, { headers, body })
        this.otherBranch = this.options.createAudio()
        const otherBody = await this.otherBranch.answer(request.message.body)
        request.respond(183, { headers, body: otherBody }, createTag())
      },
      pickUp: () => {
        this.otherBranch?.close()
        this.otherBranch = undefined
        request.respond(200, { headers, body })
      },
    }
  }

  /** Calls the app. Resolves to the status of its final response. */
  async ring(phone: RegisteredApp, caller: ConversationParty, options: RingOptions): Promise<number> {
    const { audio } = this
    const { callId } = this.options
    const from = options.from ?? `sip:${caller.number}@${getSipDomain(phone.extension)}`
    const local = `${writeAddress(caller.name, from)};tag=${createTag()}`
    const body = await audio.offer()
    if (options.signal.aborted) this.end()
    if (this.endSignal.aborted) return 487
    options.signal.addEventListener('abort', () => {
      if (!this.dialog) this.end()
    })
    const response = await phone.connection.request(
      {
        method: 'INVITE',
        uri: phone.contact,
        headers: [
          ['From', local],
          ['To', `<${phone.contact}>`],
          ['Call-ID', callId],
          ['CSeq', '1 INVITE'],
          PBX_CONTACT_HEADER,
          ...options.headers,
          SDP_HEADER,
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
    if (response.status >= 300) {
      this.end()
      return response.status
    }
    const target = getUri(getHeader(response, 'Contact'))
    const dialogState = { callId, local, remote: getHeader(response, 'To'), target, sequence: 1 }
    const dialog = this.openDialog(
      new Dialog(phone.connection, dialogState, request => void this.receive(request)),
    )
    dialog.acknowledge(response)
    if (this.endSignal.aborted) {
      // The call was canceled at the moment when the app answered it.
      void dialog.send('BYE')
      dialog.end()
    } else {
      options.onAnswer()
      await audio.accept(response.body).catch(() => this.hangUp())
    }
    return response.status
  }

  receiveAudio(packet: AudioPacket): void {
    const audio = this.otherBranch ?? this.audio
    audio.send(packet)
  }

  /** Apps ignore keypad tones. */
  receiveTone(): void {}

  hangUp(): void {
    if (this.endSignal.aborted) return
    void this.dialog?.send('BYE')
    this.end()
  }

  async refer(number: string): Promise<number> {
    const referTo = `<sip:${number}@${getSipDomain(this.options.extension)}>`
    const response = await this.dialog?.send('REFER', [['Refer-To', referTo]])
    return response?.status ?? 481
  }

  /** Renews the call with a re-INVITE. Resolves to the status of the response. */
  async renew({ hasOffer = true, ackDelayMs = 0 }: RenewalOptions = {}): Promise<number> {
    const { dialog, audio } = this
    if (!dialog) return 481
    const response = hasOffer
      ? await dialog.send('INVITE', [SDP_HEADER], await audio.offer())
      : await dialog.send('INVITE')
    const { status, body } = response
    if (status >= 300) return status
    this.isHolding = isHoldDescription(body)
    await wait(ackDelayMs)
    if (this.endSignal.aborted) return status
    if (hasOffer) {
      await audio.accept(body)
      dialog.acknowledge(response)
    } else dialog.acknowledge(response, await audio.answer(body))
    return status
  }

  /** Reports the status of a transfer that the app has requested. */
  reportTransfer(status: number): void {
    if (this.endSignal.aborted) return
    void this.dialog?.send(
      'NOTIFY',
      [
        ['Event', 'refer'],
        ['Subscription-State', status < 200 ? 'active;expires=60' : 'terminated;reason=noresource'],
        ['Content-Type', 'message/sipfrag;version=2.0'],
      ],
      `SIP/2.0 ${status} ${getReasonPhrase(status)}`,
    )
  }

  /** Returns whether a `Replaces` header refers to this call. */
  matchesReplaces(replaces: string): boolean {
    const dialogState = this.dialog?.state
    return (
      dialogState !== undefined &&
      replaces.split(';')[0] === dialogState.callId &&
      getParameter(replaces, 'to-tag') === getParameter(dialogState.local, 'tag') &&
      getParameter(replaces, 'from-tag') === getParameter(dialogState.remote, 'tag')
    )
  }

  /** Ends the call without notifying the app. */
  end(): void {
    if (this.endSignal.aborted) return
    this.endController.abort()
    this.dialog?.end()
    this.audio.close()
    this.otherBranch?.close()
    this.conversation?.leave(this)
  }

  private openDialog(dialog: Dialog): Dialog {
    this.dialog = dialog
    this.watchConnection(dialog.connection)
    return dialog
  }

  private watchConnection(connection: SipConnection): void {
    this.connection = connection
    connection.closed.addEventListener('abort', () => this.endIfSilent(connection), {
      signal: this.endSignal,
    })
  }

  /** Ends the call if there is no audio for a while, unless the app reconnects. */
  private endIfSilent(lostConnection: SipConnection): void {
    if (this.endSignal.aborted || this.connection !== lostConnection) return
    if (this.audio.quietMs > SILENCE_TIMEOUT_MS) this.end()
    else setTimeout(() => this.endIfSilent(lostConnection), SILENCE_TIMEOUT_MS / 4).unref()
  }

  /** Handles a re-INVITE: the app holds or resumes the call, or changes its audio. */
  private async renegotiate(request: ReceivedSipRequest): Promise<void> {
    const offer = request.message.body
    try {
      const body = await this.audio.answer(offer)
      this.isHolding = isHoldDescription(offer)
      request.respond(200, { headers: [PBX_CONTACT_HEADER, SDP_HEADER], body })
    } catch {
      request.respond(488)
    }
  }

  private async receive(request: ReceivedSipRequest): Promise<void> {
    if (request.connection !== this.connection) this.watchConnection(request.connection)
    const { method, body } = request.message
    switch (method) {
      case 'BYE':
        request.respond(200)
        return this.end()
      case 'INVITE':
        return this.renegotiate(request)
      case 'INFO':
        request.respond(200)
        return this.conversation?.getOther(this)?.receiveTone(/Signal=\s*(\S)/.exec(body)?.[1] ?? '')
      case 'REFER':
        return this.options.onTransfer(request)
      default:
        return request.respond(501)
    }
  }
}

interface AcceptedInvite {
  /** Sends audio to the app before the call is answered. */
  announce: (isOnOtherBranch: boolean) => Promise<void>
  pickUp: () => void
}

/** Options for renewing a call. */
export interface RenewalOptions {
  /** Without an offer, the app makes one in its response. */
  hasOffer?: boolean
  ackDelayMs?: number
}

interface RingOptions {
  headers: SipHeaderList
  /** The caller's address, if it isn't a SIP address of this PBX. */
  from?: string | undefined
  /** Aborting it stops the ringing. */
  signal: AbortSignal
  onRinging: () => void
  onAnswer: () => void
}

function isHoldDescription(sdp: string): boolean {
  return /^a=(sendonly|inactive)/m.test(sdp)
}
