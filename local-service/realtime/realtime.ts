// The realtime connections of the pages. Events of a PBX are sent to all of its pages, and repeated for pages that have
// missed them.
import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import type {
  LineExtensionEventPayload,
  RealtimeEventType,
  RealtimeMessage,
  RealtimePayloads,
} from '@/core/service/realtime-frames'
import { FaultQueue } from '../fault-queue'
import { HttpError } from '../route-table'
import type { Seed, SeedExtension } from '../seed'
import type { UserAccounts } from '../user-accounts'
import { DeskPhoneCall } from './desk-phone-call'
import { PageConnection } from './page-connection'

const DEFAULT_CALLER = '+12025550199'

interface DeskCaller extends Pick<LineExtensionEventPayload, 'vantri_destination' | '_vantri_contacts'> {
  from?: string
  name?: string
  /** The uuid of the call. The softphone must report the same one if it rings, too. */
  uuid?: string
}

export class Realtime {
  /** All accepted connections, the oldest first. */
  readonly connections: PageConnection[] = []
  private readonly server = new WebSocketServer({ noServer: true })
  private readonly rejections = new FaultQueue<undefined, true>()
  private isSilent = false
  /** Events by PBX. The id of an event is its position, starting with 1. */
  private readonly events = new Map<number, RealtimeMessage[]>()
  private readonly deskPhoneCalls = new Map<string, DeskPhoneCall>()

  constructor(
    private readonly seed: Seed,
    private readonly accounts: UserAccounts,
    private readonly now: () => number,
  ) {}

  /** Starts a call on a desk phone. `callee` is a username, or the number or uuid of an extension. */
  ring(
    callee: string,
    { from = DEFAULT_CALLER, name = 'Jane Roe', uuid = randomUUID() as string, ...caller }: DeskCaller = {},
  ): DeskPhoneCall {
    const line = this.findLine(callee)
    const payload: LineExtensionEventPayload = {
      call_uuid: uuid,
      extension_number: line.number,
      extension_name: line.name,
      vantri_direction: 'inbound',
      caller_id_name: name,
      _vantri_phoneNumber: from,
      ...caller,
    }
    const call = new DeskPhoneCall(uuid, line.pbx_id, event => this.sendEvent(line.pbx_id, event, payload))
    this.deskPhoneCalls.set(uuid, call)
    return call
  }

  /** Returns the status of a desk phone call on these PBXs. */
  getCallStatus(uuid: string, pbxIds: number[]): 'in-progress' | 'completed' | undefined {
    const call = this.deskPhoneCalls.get(uuid)
    if (!call || !pbxIds.includes(call.pbxId)) return undefined
    return call.hasEnded ? 'completed' : 'in-progress'
  }

  /** Rejects the next connection or the next `times` ones. The returned function accepts connections again. */
  rejectConnections(times?: number): () => void {
    return this.rejections.add(true, () => true, times)
  }

  /** Interrupts all connections, like a lost network. */
  interruptConnections(): void {
    for (const connection of this.connections) connection.break()
  }

  /** Keeps all connections open but sends nothing, until the returned function is called. */
  pauseMessages(): () => void {
    this.isSilent = true
    return () => {
      this.isSilent = false
    }
  }

  /** Sends this text unchanged to all pages, even if it is invalid. */
  sendRaw(frame: string): void {
    for (const connection of this.connections) connection.send(frame)
  }

  /** Handles the connection request of a page. */
  accept(request: IncomingMessage, socket: Duplex, head: Buffer, address: URL): void {
    const token = address.searchParams.get('token') ?? ''
    const pbxId = Number(address.searchParams.get('pbxScope')?.split(',')[0])
    const status = this.rejections.consume(undefined) ? 503 : this.getHandshakeStatus(token, pbxId)
    if (status !== 101) {
      socket.end(`HTTP/1.1 ${status} Refused\r\nConnection: close\r\n\r\n`)
      return
    }
    const expiresAt = readExpiry(token)
    this.server.handleUpgrade(request, socket, head, webSocket => {
      const connection = new PageConnection(webSocket, {
        address,
        pbxId,
        isTokenValid: () => this.now() < expiresAt,
        isSilent: () => this.isSilent,
      })
      this.connections.push(connection)
      const lastEventId = address.searchParams.get('lastEventId')
      if (lastEventId === null) return
      for (const event of this.listEvents(pbxId).slice(Number(lastEventId))) connection.sendMessage(event)
    })
  }

  private getHandshakeStatus(token: string, pbxId: number): number {
    try {
      return this.accounts.findByAccessToken(token).pbx_ids.includes(pbxId) ? 101 : 403
    } catch (error) {
      if (error instanceof HttpError) return error.status
      throw error
    }
  }

  /** Sends an event to all pages of this PBX. Pages that are offline receive it when they reconnect. */
  sendEvent<Type extends RealtimeEventType>(
    pbxId: number,
    eventType: Type,
    payload: RealtimePayloads[Type],
  ): void {
    const events = this.listEvents(pbxId)
    const eventTimestamp = new Date(this.now()).toISOString()
    const event = { eventType, eventId: events.length + 1, eventTimestamp, payload }
    events.push(event)
    for (const connection of this.connections) if (connection.pbxId === pbxId) connection.sendMessage(event)
  }

  private listEvents(pbxId: number): RealtimeMessage[] {
    const events = this.events.get(pbxId) ?? []
    this.events.set(pbxId, events)
    return events
  }

  private findLine(callee: string): SeedExtension {
    const userId = this.accounts.all.find(({ username }) => username === callee)?.id
    const line = this.seed.extensions.find(
      ({ number, uuid, user_id }) =>
        [number, uuid].includes(callee) || (userId !== undefined && user_id === userId),
    )
    if (!line) throw new Error(`There is no extension for ${callee}.`)
    return line
  }
}

function readExpiry(token: string): number {
  return JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString()).exp * 1000
}
