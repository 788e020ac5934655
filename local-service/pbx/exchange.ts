// Routes the calls of one PBX: finds the destination of a number, connects the parties, and manages parking lots and
// conference rooms.
import { randomUUID } from 'node:crypto'
import type { SeedExtension } from '../seed'
import { AppCall, type RenewalOptions } from './app-call'
import { AudioConnection, type SimulatedNetwork } from './audio-connection'
import { type CallPartyInfo, type HistoryEntryStarter, trackAnsweredCall } from './call-history'
import { Conversation, type ConversationParty, HOLD_TONE_AUDIO, RING_TONE_AUDIO } from './conversation'
import { PBX_CONTACT_HEADER } from './dialog'
import type { ExternalCallOptions, ExternalPhone } from './external-phone'
import { PARK_PREFIX, ParkingLots } from './parking-lots'
import { type ActiveDialogState, Presence } from './presence'
import type { Registrar } from './registrar'
import type { ReceivedSipRequest } from './sip-connection'
import type { SipFaultInjector } from './sip-faults'
import { getHeader, getUri, getUser, type SipHeaderList } from './sip-message'
import type { ToneAudio } from './tones'
import { getSipStatusOrRethrow, UnreachableError } from './unreachable-error'

const RINGING_TIMEOUT_MS = 60_000
/** Shorter numbers are internal, except those of emergency services. */
const EXTERNAL_NUMBER = /^(?:\+?\d{7,15}|911|999|112)$/

interface ExchangeOptions {
  network: SimulatedNetwork
  listExtensions: () => SeedExtension[]
  parkingLots: string[]
  registrar: Registrar
  findExternalPhone: (number: string) => ExternalPhone
  faults: SipFaultInjector
  startHistoryEntry: HistoryEntryStarter
}

/** Options for calling a destination. */
interface RingRequest {
  caller: ConversationParty
  /** Aborting it stops the ringing. */
  signal: AbortSignal
  onRinging: () => void
  /**
   * Connects the caller's audio to this conversation before the call is answered. `isOnOtherBranch`: whether the
   * announcement comes from another branch of a forked call than the answer.
   */
  onAnnouncement?: (conversation: Conversation, isOnOtherBranch: boolean) => Promise<void>
  /** The caller ID for external numbers. */
  callerId?: string
  uuid?: string
  headers?: SipHeaderList
  from?: string | undefined
}

/** Calls a destination. Resolves to the conversation that the caller can join. */
type Destination = (ringRequest: RingRequest) => Promise<Conversation>

export class Exchange {
  private readonly presence = new Presence()
  private readonly calls = new Set<AppCall>()
  private readonly pastCalls = new Set<string>()
  private readonly parkingLots: ParkingLots
  private readonly conferenceRooms = new Map<SeedExtension, Conversation>()

  constructor(private readonly options: ExchangeOptions) {
    this.parkingLots = new ParkingLots(options.parkingLots, this.presence)
  }

  /** Handles a call from an app. */
  async handleCall(request: ReceivedSipRequest, extension: SeedExtension): Promise<void> {
    request.respond(100)
    const call = this.createCall(extension, getHeader(request.message, 'Call-ID'), 'confirmed')
    const number = getUser(request.message.uri)
    const history = this.options.startHistoryEntry({
      pbxId: extension.pbx_id,
      from: toPartyInfo(extension),
      to: this.findPartyInfo(number),
    })
    try {
      const destination = this.find(number, call)
      const invite = call.handleInvite(request).catch(() => {
        throw new UnreachableError(488)
      })
      const [conversation, { pickUp }] = await Promise.all([
        destination({
          caller: call,
          signal: call.endSignal,
          onRinging: () => request.respond(180, { headers: [PBX_CONTACT_HEADER] }),
          onAnnouncement: async (announcement, isOnOtherBranch) => {
            const { announce } = await invite
            await announce(isOnOtherBranch)
            announcement.join(call)
          },
          callerId: getHeader(request.message, 'X-CALLER-ID'),
        }).then(answeredConversation => {
          // If the app cancels the call before its audio is ready, it never joins the conversation.
          request.canceled.addEventListener('abort', () => answeredConversation.hangUpLast())
          return answeredConversation
        }),
        invite,
      ])
      pickUp()
      conversation.join(call)
      trackAnsweredCall(history, call)
    } catch (error) {
      request.respond(getSipStatusOrRethrow(error))
      call.end()
      history.end(getSipStatusOrRethrow(error))
    }
  }

  /** Handles a call from an external phone to an extension. Resolves to its final status. */
  async handleExternalCall(
    phone: ExternalPhone,
    extension: SeedExtension,
    call: ExternalCallOptions,
  ): Promise<number> {
    const headers = writeHeaders(call)
    const { endSignal } = phone
    const parties = { from: { number: phone.number, name: phone.name }, to: toPartyInfo(extension) }
    const history = this.options.startHistoryEntry({
      pbxId: extension.pbx_id,
      ...(call.isClickToCall ? { from: parties.to, to: parties.from } : parties),
    })
    const ringRequest = { caller: phone, signal: endSignal, onRinging: () => {}, headers, from: call.from }
    try {
      const ring = this.find(extension.number, phone)
      const conversation = await ring(call.uuid ? { ...ringRequest, uuid: call.uuid } : ringRequest)
      conversation.join(phone)
      trackAnsweredCall(history, phone)
      return 200
    } catch (error) {
      history.end(getSipStatusOrRethrow(error))
      // The phone may already be in its next call.
      if (phone.endSignal === endSignal) phone.hangUp()
      return getSipStatusOrRethrow(error)
    }
  }

  /**
   * Handles "click to call": rings the phones of the extension and then connects the one that answers with the number.
   */
  async connect(extension: SeedExtension, number: string, call: ExternalCallOptions): Promise<void> {
    const callee = this.options.findExternalPhone(number)
    const history = this.options.startHistoryEntry({
      pbxId: extension.pbx_id,
      from: toPartyInfo(extension),
      to: { number, name: callee.name },
    })
    try {
      const ringExtension = this.find(extension.number, callee)
      const { signal } = new AbortController()
      const ownConversation = await ringExtension({
        caller: callee,
        signal,
        onRinging: () => {},
        headers: writeHeaders({ ...call, isClickToCall: true }),
      })
      ownConversation.tone = RING_TONE_AUDIO
      const [answeredPhone] = ownConversation.parties
      if (!answeredPhone) throw new UnreachableError(487)
      const newConversation = await this.find(
        number,
        answeredPhone,
      )({ caller: answeredPhone, signal: answeredPhone.endSignal, onRinging: () => {} })
      newConversation.join(answeredPhone)
      trackAnsweredCall(history, answeredPhone)
    } catch (error) {
      history.end(getSipStatusOrRethrow(error))
    }
  }

  subscribe(request: ReceivedSipRequest): void {
    const target = getUser(request.message.uri)
    const isLot = target.startsWith(PARK_PREFIX) && this.parkingLots.has(target.slice(PARK_PREFIX.length))
    if (isLot || this.options.listExtensions().some(({ uuid }) => uuid === target))
      this.presence.subscribe(request, target)
    else request.respond(404)
  }

  getCallStatus(uuid: string): 'in-progress' | 'completed' | undefined {
    if ([...this.calls].some(call => call.uuid === uuid)) return 'in-progress'
    return this.pastCalls.has(uuid) ? 'completed' : undefined
  }

  renewCalls(options: RenewalOptions): Promise<number[]> {
    return Promise.all([...this.calls].filter(call => call.conversation).map(call => call.renew(options)))
  }

  /** Ends all calls without notifying the apps. */
  dropCalls(): void {
    for (const call of this.calls) call.end()
  }

  private findPartyInfo(number: string): CallPartyInfo {
    const extension = this.options.listExtensions().find(entry => entry.number === number)
    return extension ? toPartyInfo(extension) : { number, name: '' }
  }

  /** Finds the destination of a number. Throws immediately if it can't be reached. */
  private find(number: string, caller: ConversationParty): Destination {
    if (this.parkingLots.has(number)) {
      const parked = this.parkingLots.retrieve(number)
      return async () => parked
    }
    const extensions = this.options.listExtensions().filter(({ is_active }) => is_active ?? true)
    const extension = extensions.find(entry => entry.number === number)
    if (extension?.forwarded_to) {
      const phone = this.options.findExternalPhone(extension.forwarded_to)
      return ringRequest => this.ringExternalPhone(phone, ringRequest)
    }
    switch (extension?.type) {
      case 'ExtensionLine':
        return this.ring([extension])
      case 'ExtensionRingGroup':
      case 'ExtensionCallQueue':
        return this.ring(
          extensions.filter(
            entry => entry.number !== caller.number && (extension.member_ids?.includes(entry.id) ?? true),
          ),
        )
      case 'ExtensionConferenceRoom': {
        const room = this.conferenceRooms.get(extension) ?? new Conversation(HOLD_TONE_AUDIO)
        this.conferenceRooms.set(extension, room)
        return async () => room
      }
      default:
        if (!EXTERNAL_NUMBER.test(number)) throw new UnreachableError(404)
        return ringRequest => this.ringExternalPhone(this.options.findExternalPhone(number), ringRequest)
    }
  }

  /** Rings all apps of these extensions. The first one that answers gets the call. */
  private ring(extensions: SeedExtension[]): Destination {
    const phones = extensions.flatMap(extension => this.options.registrar.findPhones(extension))
    if (phones.length === 0) throw new UnreachableError(480)
    return ({ caller, signal, onRinging, uuid = randomUUID(), headers = [], from }) =>
      new Promise((resolve, reject) => {
        // The reason of the abort is the status for the caller.
        const ringing = new AbortController()
        const ringingTimeout = setTimeout(() => ringing.abort(480), RINGING_TIMEOUT_MS)
        signal.addEventListener('abort', () => ringing.abort(487), { signal: ringing.signal })
        ringing.signal.addEventListener('abort', () => {
          clearTimeout(ringingTimeout)
          reject(new UnreachableError(ringing.signal.reason))
        })
        const attempts = phones.map((phone, index) => {
          const call = this.createCall(phone.extension, `${uuid}-${index}`, 'early')
          return call.ring(phone, caller, {
            headers,
            from,
            signal: ringing.signal,
            onRinging: () => {
              if (!ringing.signal.aborted) onRinging()
            },
            onAnswer: () => {
              const conversation = new Conversation()
              conversation.join(call)
              this.presence.updateState(phone.extension.uuid, call.callId, 'confirmed')
              resolve(conversation)
              ringing.abort(200)
            },
          })
        })
        void Promise.all(attempts).then(statuses =>
          ringing.abort(statuses.includes(486) ? 486 : (statuses[0] ?? 480)),
        )
      })
  }

  private async ringExternalPhone(phone: ExternalPhone, ringRequest: RingRequest): Promise<Conversation> {
    // Without a tone, the caller would be disconnected if the phone plays an announcement and hangs up without
    // answering.
    const conversation = new Conversation(HOLD_TONE_AUDIO)
    const { signal, onRinging, onAnnouncement, callerId, caller } = ringRequest
    const status = await phone.ring({
      signal,
      onRinging,
      onAnnouncement: () => {
        conversation.join(phone)
        // This only fails if the INVITE is unusable. `handleCall` then rejects it.
        onAnnouncement?.(conversation, phone.announcesOnOtherBranch).catch(() => {})
      },
      callerId: callerId || caller.number,
    })
    if (status !== 200) throw new UnreachableError(status)
    conversation.tone = undefined
    conversation.join(phone)
    return conversation
  }

  /** Handles a transfer: an app connects the other party of its call with a number, another call or a parking lot. */
  private async transfer(call: AppCall, request: ReceivedSipRequest): Promise<void> {
    const referTo = getUri(getHeader(request.message, 'Refer-To'))
    const replaces = /[?&]Replaces=([^&]+)/i.exec(referTo)?.[1]
    const number = getUser(referTo)
    const conversation = call.conversation
    const other = conversation?.getOther(call)
    if (!conversation || !other) return request.respond(481)
    const fault = this.options.faults.consume({ kind: 'transfer', extension: call.number })
    if (fault) {
      request.respond(202)
      if (fault.status) call.reportTransfer(fault.status)
      return
    }
    const transfer: Transfer = {
      other,
      conversation,
      accept: tone => {
        conversation.tone = tone
        request.respond(202)
        call.reportTransfer(100)
      },
      release: () => {
        call.reportTransfer(200)
        call.hangUp()
      },
    }
    try {
      if (replaces) this.connectAttended(transfer, decodeURIComponent(replaces))
      else if (number.startsWith(PARK_PREFIX)) this.park(transfer, number.slice(PARK_PREFIX.length))
      else await this.connectBlind(transfer, number)
    } catch (error) {
      if (request.hasFinalResponse) call.reportTransfer(getSipStatusOrRethrow(error))
      else request.respond(getSipStatusOrRethrow(error))
    }
  }

  /** Attended transfer: connects the parties of the app's two calls with each other. */
  private connectAttended({ other, accept, release }: Transfer, replaces: string): void {
    const replaced = [...this.calls].find(call => call.matchesReplaces(replaces))
    if (!replaced?.conversation) throw new UnreachableError(481)
    accept(HOLD_TONE_AUDIO)
    release()
    replaced.conversation.join(other)
    replaced.hangUp()
  }

  private park({ other, conversation, accept, release }: Transfer, lot: string): void {
    this.parkingLots.checkIsFree(lot)
    accept(HOLD_TONE_AUDIO)
    this.parkingLots.park(lot, other, conversation)
    release()
  }

  /**
   * Blind transfer. The app keeps its call until the other phone rings, so that the caller isn't lost if it is busy.
   */
  private async connectBlind(
    { other, conversation, accept, release }: Transfer,
    number: string,
  ): Promise<void> {
    const ring = this.find(number, other)
    accept(RING_TONE_AUDIO)
    try {
      const newConversation = await ring({ caller: other, signal: other.endSignal, onRinging: release })
      release()
      newConversation.join(other)
    } catch (error) {
      conversation.tone = undefined
      conversation.hangUpLast()
      throw error
    }
  }

  private createCall(extension: SeedExtension, callId: string, state: ActiveDialogState): AppCall {
    const onTransfer = (request: ReceivedSipRequest) => void this.transfer(call, request)
    const call = new AppCall({
      callId,
      extension,
      createAudio: () => new AudioConnection(this.options.network),
      onTransfer,
    })
    this.calls.add(call)
    this.presence.updateState(extension.uuid, callId, state)
    call.endSignal.addEventListener('abort', () => {
      this.calls.delete(call)
      this.pastCalls.add(call.uuid)
      this.presence.updateState(extension.uuid, callId, undefined)
    })
    return call
  }
}

function writeHeaders(call: ExternalCallOptions): SipHeaderList {
  const headers: SipHeaderList = []
  if (call.queueId) headers.push(['Queue-Id', call.queueId])
  if (call.isClickToCall) headers.push(['X-Click-To-Call', 'true'])
  if (call.isIntercom) headers.push(['Alert-Info', '<http://pbx.invalid>;info=intercom;answer-after=0'])
  return headers
}

function toPartyInfo(extension: SeedExtension): CallPartyInfo {
  return { number: extension.number, name: extension.name, extension }
}

interface Transfer {
  other: ConversationParty
  conversation: Conversation
  /** Accepts the transfer. From now on, the other party hears this tone while it is alone. */
  accept: (tone: ToneAudio) => void
  /** Removes the app from the call. */
  release: () => void
}
