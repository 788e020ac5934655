// One practice's telephone exchange: whom a number reaches, who talks to whom, what waits in the parking lots.
import { randomUUID } from 'node:crypto'
import type { SeedExtension } from '../seed'
import { AppCall } from './app-call'
import { type CallEnd, followTalk, type HistoryKeeper } from './call-history'
import { Conversation, HOLD_TONE, type Party, RING_TONE } from './conversation'
import { PBX_CONTACT } from './dialog'
import type { OutsideCall, OutsidePhone } from './outside-phone'
import { PARK_PREFIX, ParkingLots } from './parking-lots'
import type { PhoneFaults } from './phone-faults'
import { type DialogState, Presence } from './presence'
import type { Registrar } from './registrar'
import type { ArrivedRequest } from './sip-line'
import { getHeader, getUri, getUser, type SipHeaders } from './sip-message'
import { type Network, Sound } from './sound'
import type { Tone } from './tones'
import { getStatus, Unreached } from './unreached'

const RINGING_LIMIT_MS = 60_000
/** Shorter numbers are the practice's own. */
const OUTSIDE_NUMBER = /^\+?\d{7,15}$/

interface ExchangeParts {
  network: Network
  listExtensions: () => SeedExtension[]
  parkingLots: string[]
  registrar: Registrar
  findOutside: (number: string) => OutsidePhone
  faults: PhoneFaults
  beginHistory: HistoryKeeper
}

/** How somebody is rung. */
interface Search {
  caller: Party
  /** Ends the ringing. */
  signal: AbortSignal
  onRinging: () => void
  /** Lets the caller hear this conversation before the answer. */
  onAnnouncement?: (conversation: Conversation, isOnOtherBranch: boolean) => Promise<void>
  /** The number that somebody outside is shown. */
  callerId?: string
  uuid?: string
  headers?: SipHeaders
  from?: string | undefined
}

/** Gives the conversation in which whoever was found waits for the caller. */
type Destination = (search: Search) => Promise<Conversation>

export class Exchange {
  private readonly presence = new Presence()
  private readonly calls = new Set<AppCall>()
  private readonly pastCalls = new Set<string>()
  private readonly lots: ParkingLots
  private readonly rooms = new Map<SeedExtension, Conversation>()

  constructor(private readonly parts: ExchangeParts) {
    this.lots = new ParkingLots(parts.parkingLots, this.presence)
  }

  /** An app dials. */
  async takeCall(request: ArrivedRequest, extension: SeedExtension): Promise<void> {
    request.answer(100)
    const call = this.createCall(extension, getHeader(request.message, 'Call-ID'), 'confirmed')
    const number = getUser(request.message.uri)
    const history = this.parts.beginHistory({
      pbxId: extension.pbx_id,
      from: toCallEnd(extension),
      to: this.findCallEnd(number),
    })
    try {
      const destination = this.find(number, call)
      const invite = call.takeInvite(request).catch(() => {
        throw new Unreached(488)
      })
      const [conversation, { pickUp }] = await Promise.all([
        destination({
          caller: call,
          signal: call.gone,
          onRinging: () => request.answer(180, { headers: [PBX_CONTACT] }),
          onAnnouncement: async (announcement, isOnOtherBranch) => {
            const { announce } = await invite
            await announce(isOnOtherBranch)
            announcement.join(call)
          },
          callerId: getHeader(request.message, 'X-CALLER-ID'),
        }),
        invite,
      ])
      pickUp()
      conversation.join(call)
      followTalk(history, call)
    } catch (error) {
      request.answer(getStatus(error))
      call.end()
      history.end(getStatus(error))
    }
  }

  /** Somebody outside rings an extension; gives the status with which that ended. */
  async takeOutsideCall(phone: OutsidePhone, extension: SeedExtension, call: OutsideCall): Promise<number> {
    const headers = writeHeaders(call)
    const { gone } = phone
    const ends = { from: { number: phone.number, name: phone.name }, to: toCallEnd(extension) }
    const history = this.parts.beginHistory({
      pbxId: extension.pbx_id,
      ...(call.isClickToCall ? { from: ends.to, to: ends.from } : ends),
    })
    const search = { caller: phone, signal: gone, onRinging: () => {}, headers, from: call.from }
    try {
      const ring = this.find(extension.number, phone)
      const conversation = await ring(call.uuid ? { ...search, uuid: call.uuid } : search)
      conversation.join(phone)
      followTalk(history, phone)
      return 200
    } catch (error) {
      history.end(getStatus(error))
      // By now the same phone may be in its next call.
      if (phone.gone === gone) phone.hangUp()
      return getStatus(error)
    }
  }

  /** The phones of an extension ring first; whoever picks up there is put through to the number. */
  async connect(extension: SeedExtension, number: string, call: OutsideCall): Promise<void> {
    const callee = this.parts.findOutside(number)
    const history = this.parts.beginHistory({
      pbxId: extension.pbx_id,
      from: toCallEnd(extension),
      to: { number, name: callee.name },
    })
    try {
      const ringOwn = this.find(extension.number, callee)
      const { signal } = new AbortController()
      const waiting = await ringOwn({
        caller: callee,
        signal,
        onRinging: () => {},
        headers: writeHeaders({ ...call, isClickToCall: true }),
      })
      waiting.tone = RING_TONE
      const [own] = waiting.parties
      if (!own) throw new Unreached(487)
      const reached = await this.find(number, own)({ caller: own, signal: own.gone, onRinging: () => {} })
      reached.join(own)
      followTalk(history, own)
    } catch (error) {
      history.end(getStatus(error))
    }
  }

  subscribe(request: ArrivedRequest): void {
    const target = getUser(request.message.uri)
    const isLot = target.startsWith(PARK_PREFIX) && this.lots.has(target.slice(PARK_PREFIX.length))
    if (isLot || this.parts.listExtensions().some(({ uuid }) => uuid === target))
      this.presence.subscribe(request, target)
    else request.answer(404)
  }

  getCallStatus(uuid: string): 'in-progress' | 'completed' | undefined {
    if ([...this.calls].some(call => call.uuid === uuid)) return 'in-progress'
    return this.pastCalls.has(uuid) ? 'completed' : undefined
  }

  /** Ends them all without a word to the apps. */
  dropCalls(): void {
    for (const call of this.calls) call.end()
  }

  private findCallEnd(number: string): CallEnd {
    const extension = this.parts.listExtensions().find(entry => entry.number === number)
    return extension ? toCallEnd(extension) : { number, name: '' }
  }

  /** Throws at once where nobody can be. */
  private find(number: string, caller: Party): Destination {
    if (this.lots.has(number)) {
      const parked = this.lots.fetch(number)
      return async () => parked
    }
    const extensions = this.parts.listExtensions().filter(({ is_active }) => is_active ?? true)
    const extension = extensions.find(entry => entry.number === number)
    if (extension?.forwarded_to) {
      const phone = this.parts.findOutside(extension.forwarded_to)
      return search => this.ringOutside(phone, search)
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
        const room = this.rooms.get(extension) ?? new Conversation(HOLD_TONE)
        this.rooms.set(extension, room)
        return async () => room
      }
      default:
        if (!OUTSIDE_NUMBER.test(number)) throw new Unreached(404)
        return search => this.ringOutside(this.parts.findOutside(number), search)
    }
  }

  /** All their apps ring, and the first that answers has the call. */
  private ring(extensions: SeedExtension[]): Destination {
    const phones = extensions.flatMap(extension => this.parts.registrar.findPhones(extension))
    if (phones.length === 0) throw new Unreached(480)
    return ({ caller, signal, onRinging, uuid = randomUUID(), headers = [], from }) =>
      new Promise((resolve, reject) => {
        // Ends with the status that tells why.
        const ringing = new AbortController()
        const limit = setTimeout(() => ringing.abort(480), RINGING_LIMIT_MS)
        signal.addEventListener('abort', () => ringing.abort(487), { signal: ringing.signal })
        ringing.signal.addEventListener('abort', () => {
          clearTimeout(limit)
          reject(new Unreached(ringing.signal.reason))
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
              this.presence.tell(phone.extension.uuid, call.callId, 'confirmed')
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

  private async ringOutside(phone: OutsidePhone, search: Search): Promise<Conversation> {
    // With a tone, the caller is not hung up when the phone gives up before it answers.
    const conversation = new Conversation(HOLD_TONE)
    const { signal, onRinging, onAnnouncement, callerId, caller } = search
    const status = await phone.ring({
      signal,
      onRinging,
      onAnnouncement: () => {
        conversation.join(phone)
        // An unusable INVITE is rejected by its receiver.
        onAnnouncement?.(conversation, phone.announcesOnOtherBranch).catch(() => {})
      },
      calledBy: callerId || caller.number,
    })
    if (status !== 200) throw new Unreached(status)
    conversation.tone = undefined
    conversation.join(phone)
    return conversation
  }

  /** An app hands the other party of its call to somebody else, or to a parking lot. */
  private async transfer(call: AppCall, request: ArrivedRequest): Promise<void> {
    const referTo = getUri(getHeader(request.message, 'Refer-To'))
    const replaces = /[?&]Replaces=([^&]+)/i.exec(referTo)?.[1]
    const number = getUser(referTo)
    const conversation = call.conversation
    const other = conversation?.getOther(call)
    if (!conversation || !other) return request.answer(481)
    const fault = this.parts.faults.take({ kind: 'transfer', extension: call.number })
    if (fault) {
      request.answer(202)
      if (fault.status) call.reportTransfer(fault.status)
      return
    }
    const handover: Handover = {
      other,
      conversation,
      accept: tone => {
        conversation.tone = tone
        request.answer(202)
        call.reportTransfer(100)
      },
      letGo: () => {
        call.reportTransfer(200)
        call.hangUp()
      },
    }
    try {
      if (replaces) this.joinCalls(handover, decodeURIComponent(replaces))
      else if (number.startsWith(PARK_PREFIX)) this.park(handover, number.slice(PARK_PREFIX.length))
      else await this.putThrough(handover, number)
    } catch (error) {
      if (request.isAnswered) call.reportTransfer(getStatus(error))
      else request.answer(getStatus(error))
    }
  }

  /** The app has talked to both: now they talk to each other. */
  private joinCalls({ other, accept, letGo }: Handover, replaces: string): void {
    const replaced = [...this.calls].find(call => call.isMeantBy(replaces))
    if (!replaced?.conversation) throw new Unreached(481)
    accept(HOLD_TONE)
    letGo()
    replaced.conversation.join(other)
    replaced.hangUp()
  }

  private park({ other, conversation, accept, letGo }: Handover, lot: string): void {
    this.lots.checkIsFree(lot)
    accept(HOLD_TONE)
    this.lots.park(lot, other, conversation)
    letGo()
  }

  /** The app keeps its call until the other phone rings, so that nobody is lost to a number that is busy. */
  private async putThrough({ other, conversation, accept, letGo }: Handover, number: string): Promise<void> {
    const ring = this.find(number, other)
    accept(RING_TONE)
    try {
      const reached = await ring({ caller: other, signal: other.gone, onRinging: letGo })
      letGo()
      reached.join(other)
    } catch (error) {
      conversation.tone = undefined
      conversation.hangUpLast()
      throw error
    }
  }

  private createCall(extension: SeedExtension, callId: string, state: DialogState): AppCall {
    const onTransfer = (request: ArrivedRequest) => void this.transfer(call, request)
    const call = new AppCall({
      callId,
      extension,
      createSound: () => new Sound(this.parts.network),
      onTransfer,
    })
    this.calls.add(call)
    this.presence.tell(extension.uuid, callId, state)
    call.gone.addEventListener('abort', () => {
      this.calls.delete(call)
      this.pastCalls.add(call.uuid)
      this.presence.tell(extension.uuid, callId, undefined)
    })
    return call
  }
}

function writeHeaders(call: OutsideCall): SipHeaders {
  const headers: SipHeaders = []
  if (call.queueId) headers.push(['Queue-Id', call.queueId])
  if (call.isClickToCall) headers.push(['X-Click-To-Call', 'true'])
  if (call.isIntercom) headers.push(['Alert-Info', '<http://pbx.invalid>;info=intercom;answer-after=0'])
  return headers
}

function toCallEnd(extension: SeedExtension): CallEnd {
  return { number: extension.number, name: extension.name, extension }
}

interface Handover {
  other: Party
  conversation: Conversation
  /** The transfer is possible: from now on the other party waits, and hears this once it is alone. */
  accept: (tone: Tone) => void
  /** The app has no part in it any more. */
  letGo: () => void
}
