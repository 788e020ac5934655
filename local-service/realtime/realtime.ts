// The realtime connections of the pages: what happens on a PBX is told to all of them, and again to those that
// were away.
import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import {
  type LineExtensionEventPayload,
  RealtimeEventType,
  type RealtimeMessage,
  type RealtimePayloads,
} from '@/core/service/realtime-frames'
import { Instructions } from '../instructions'
import type { People } from '../people'
import { Refusal } from '../route-table'
import type { Seed, SeedExtension } from '../seed'
import { PageConnection } from './page-connection'

interface IncomingText {
  text: string
  /** The inbox that it comes to. */
  groupId?: number
  from?: string
}

/** A call that rings on somebody's desk. */
interface DeskPhoneCall {
  uuid: string
  answer: () => void
  hangUp: () => void
}

const SOMEBODY = '+12025550199'

export class Realtime {
  /** Every connection that was let in, the oldest first. */
  readonly connections: PageConnection[] = []
  private readonly server = new WebSocketServer({ noServer: true })
  private readonly refusals = new Instructions<undefined, true>()
  private isSilent = false
  /** By PBX; the number of an event is its place here, counted from 1. */
  private readonly events = new Map<number, RealtimeMessage[]>()
  /** By inbox and number. */
  private readonly threads = new Map<string, number>()

  constructor(
    private readonly data: Seed,
    private readonly people: People,
    private readonly now: () => number,
  ) {}

  /** Somebody writes: pages hear of the text, and then of its thread, which has one more to read. */
  receiveText({ text, groupId = 1, from = SOMEBODY }: IncomingText): void {
    const group = this.data.messageGroups.find(({ id }) => id === groupId)
    if (!group) throw new Error(`There is no message group ${groupId}.`)
    const key = `${groupId} ${from}`
    const threadId = this.threads.get(key) ?? this.threads.size + 1
    this.threads.set(key, threadId)
    group.unread_indicator_count++
    this.tell(group.pbx_id, RealtimeEventType.MessageReceived, { threadId, text, group: { id: groupId } })
    this.tell(group.pbx_id, RealtimeEventType.ThreadUpdated, { id: threadId })
  }

  /** Somebody calls the desk phone of this person, or of a line without one. */
  ring(
    usernameOrNumber: string,
    { from = SOMEBODY, name = 'Jane Roe', uuid = randomUUID() as string } = {},
  ): DeskPhoneCall {
    const line = this.findLine(usernameOrNumber)
    const payload: LineExtensionEventPayload = {
      call_uuid: uuid,
      extension_number: line.number,
      extension_name: line.name,
      vantri_direction: 'inbound',
      caller_id_name: name,
      _vantri_phoneNumber: from,
    }
    this.tell(line.pbx_id, RealtimeEventType.CallRinging, payload)
    return {
      uuid,
      answer: () => this.tell(line.pbx_id, RealtimeEventType.CallAnswered, payload),
      hangUp: () => this.tell(line.pbx_id, RealtimeEventType.CallHangup, payload),
    }
  }

  /** Nobody new is let in, the next time or as often as told; the function that comes back ends it. */
  refuse(times?: number): () => void {
    return this.refusals.tell(true, () => true, times)
  }

  /** Every connection breaks, as when a network goes. */
  drop(): void {
    for (const connection of this.connections) connection.break()
  }

  /** Connections stay, and nothing more comes over them, until the function that comes back is called. */
  fallSilent(): () => void {
    this.isSilent = true
    return () => {
      this.isSilent = false
    }
  }

  /** Exactly this goes out, whatever it is. */
  sendRaw(frame: string): void {
    for (const connection of this.connections) connection.send(frame)
  }

  /** A page asks to be let in. */
  accept(request: IncomingMessage, socket: Duplex, head: Buffer, address: URL): void {
    const token = address.searchParams.get('token') ?? ''
    const pbxId = Number(address.searchParams.get('pbxScope')?.split(',')[0])
    const status = this.refusals.take(undefined) ? 503 : this.judge(token, pbxId)
    if (status !== 101) {
      socket.end(`HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`)
      return
    }
    const expiresAt = readExpiry(token)
    this.server.handleUpgrade(request, socket, head, webSocket => {
      const connection = new PageConnection(webSocket, {
        address,
        pbxId,
        isTokenGood: () => this.now() < expiresAt,
        isSilent: () => this.isSilent,
      })
      this.connections.push(connection)
      const lastSeen = address.searchParams.get('lastEventId')
      if (lastSeen === null) return
      for (const event of this.listEvents(pbxId).slice(Number(lastSeen))) connection.tell(event)
    })
  }

  private judge(token: string, pbxId: number): number {
    try {
      return this.people.findByAccessToken(token).pbx_ids.includes(pbxId) ? 101 : 403
    } catch (error) {
      if (error instanceof Refusal) return error.status
      throw error
    }
  }

  private tell<Type extends RealtimeEventType>(
    pbxId: number,
    eventType: Type,
    payload: RealtimePayloads[Type],
  ): void {
    const events = this.listEvents(pbxId)
    const eventTimestamp = new Date(this.now()).toISOString()
    const event = { eventType, eventId: events.length + 1, eventTimestamp, payload }
    events.push(event)
    for (const connection of this.connections) if (connection.pbxId === pbxId) connection.tell(event)
  }

  private listEvents(pbxId: number): RealtimeMessage[] {
    const events = this.events.get(pbxId) ?? []
    this.events.set(pbxId, events)
    return events
  }

  private findLine(usernameOrNumber: string): SeedExtension {
    const userId = this.people.everybody.find(({ username }) => username === usernameOrNumber)?.id
    const line = this.data.extensions.find(
      ({ number, user_id }) => number === usernameOrNumber || (userId !== undefined && user_id === userId),
    )
    if (!line) throw new Error(`Nobody has the line ${usernameOrNumber}.`)
    return line
  }
}

function readExpiry(token: string): number {
  return JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString()).exp * 1000
}
