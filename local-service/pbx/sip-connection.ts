// The SIP connection to an app over a WebSocket. WebSockets are reliable, so messages are never repeated.
import { randomBytes } from 'node:crypto'
import { setMaxListeners } from 'node:events'
import type { WebSocket } from 'ws'
import {
  getHeader,
  getParameter,
  getReasonPhrase,
  parseSip,
  type SipHeaderList,
  type SipRequest,
  type SipResponse,
  writeSip,
} from './sip-message'

const KEEP_ALIVE = '\r\n\r\n'
const CONNECTION_CLOSED: SipResponse = { status: 503, reason: getReasonPhrase(503), headers: [], body: '' }
const RESPONSE_HEADERS = ['via', 'from', 'call-id', 'cseq']

export function createTag(): string {
  return randomBytes(6).toString('hex')
}

/** A request from an app. */
export class ReceivedSipRequest {
  /** The PBX's tag in the dialog that this request starts or belongs to. */
  readonly tag: string
  /** Whether the final response was sent. Provisional ones don't count. */
  hasFinalResponse = false
  private readonly cancelController = new AbortController()

  constructor(
    readonly connection: SipConnection,
    readonly message: SipRequest,
  ) {
    this.tag = getParameter(getHeader(message, 'To'), 'tag') || createTag()
  }

  /** Aborted when the app cancels its INVITE or disconnects before the INVITE is answered. */
  get canceled(): AbortSignal {
    return this.cancelController.signal
  }

  cancel(): void {
    if (this.hasFinalResponse) return
    this.respond(487)
    this.cancelController.abort()
  }

  /** The method, or `re-INVITE` for an INVITE within a call. */
  get kind(): string {
    return this.isInDialog && this.message.method === 'INVITE' ? 're-INVITE' : this.message.method
  }

  /** Whether the request belongs to an existing or ended dialog. */
  get isInDialog(): boolean {
    return getParameter(getHeader(this.message, 'To'), 'tag') !== ''
  }

  /** The handler of the dialog to which the request belongs, if there is one. */
  get dialogHandler(): ((request: ReceivedSipRequest) => void) | undefined {
    return this.connection.dialogs.get(`${getHeader(this.message, 'Call-ID')} ${this.tag}`)
  }

  respond(
    status: number,
    { reason = getReasonPhrase(status), headers = [], body = '' }: Partial<Omit<SipResponse, 'status'>> = {},
    tag = this.tag,
  ): void {
    if (this.hasFinalResponse) return
    this.hasFinalResponse = status >= 200
    const to = getHeader(this.message, 'To')
    this.connection.write({
      status,
      reason,
      headers: [
        ...this.message.headers.filter(([name]) => RESPONSE_HEADERS.includes(name.toLowerCase())),
        ['To', getParameter(to, 'tag') || status === 100 ? to : `${to};tag=${tag}`],
        ...headers,
      ],
      body,
    })
  }
}

interface PendingRequest {
  request: SipRequest
  onProgress: (response: SipResponse) => void
  resolve: (response: SipResponse) => void
}

interface RequestOptions {
  onProgress?: (response: SipResponse) => void
  /** Aborting it cancels an INVITE. The response is then 487, unless the call was answered first. */
  signal?: AbortSignal
}

/** Handlers for requests within a dialog, by its Call-ID and the PBX's tag. */
export type RequestHandlersByDialog = Map<string, (request: ReceivedSipRequest) => void>

export class SipConnection {
  readonly closed: AbortSignal
  private readonly pendingRequests = new Map<string, PendingRequest>()
  /** The app's INVITE requests, until it acknowledges the response. */
  private readonly invites = new Map<string, ReceivedSipRequest>()
  /** Messages to send after a simulated interruption. */
  private delayedMessages: string[] | undefined

  constructor(
    private readonly socket: WebSocket,
    /** The dialogs of all connections. */
    readonly dialogs: RequestHandlersByDialog,
    private readonly onRequest: (request: ReceivedSipRequest) => void,
    private readonly ignoresPings: () => boolean,
  ) {
    const closing = new AbortController()
    this.closed = closing.signal
    // Each call and subscription adds a listener.
    setMaxListeners(0, this.closed)
    socket.on('message', data => this.read(String(data)))
    // The close event that follows handles the error.
    socket.on('error', () => {})
    socket.on('close', () => {
      closing.abort()
      for (const invite of this.invites.values()) invite.cancel()
      for (const { resolve } of this.pendingRequests.values()) resolve(CONNECTION_CLOSED)
    })
  }

  /** Sends a request. Resolves to the final response, or to a 503 if the connection closes first. */
  request(request: SipRequest, { onProgress = () => {}, signal }: RequestOptions = {}): Promise<SipResponse> {
    if (this.closed.aborted) return Promise.resolve(CONNECTION_CLOSED)
    const branch = `z9hG4bK${createTag()}`
    const sent = withVia(request, branch)
    return new Promise(resolve => {
      const cancel = () =>
        this.write({ ...sent, method: 'CANCEL', headers: createFollowUpHeaders(sent, 'CANCEL'), body: '' })
      signal?.addEventListener('abort', cancel, { once: true })
      this.pendingRequests.set(branch, {
        request: sent,
        onProgress,
        resolve: response => {
          this.pendingRequests.delete(branch)
          signal?.removeEventListener('abort', cancel)
          resolve(response)
        },
      })
      this.write(sent)
    })
  }

  /** Sends an ACK, which has no response. */
  acknowledge(request: SipRequest): void {
    this.write(withVia(request, `z9hG4bK${createTag()}`))
  }

  write(message: SipRequest | SipResponse): void {
    this.send(writeSip(message))
  }

  /** Simulates an interruption of the network. Messages are delivered when the returned function is called. */
  pause(): () => void {
    this.delayedMessages = []
    this.socket.pause()
    return () => {
      const messages = this.delayedMessages ?? []
      this.delayedMessages = undefined
      for (const text of messages) this.send(text)
      this.socket.resume()
    }
  }

  close(): void {
    this.socket.terminate()
  }

  private send(text: string): void {
    if (this.delayedMessages) this.delayedMessages.push(text)
    else if (!this.closed.aborted) this.socket.send(text)
  }

  private read(text: string): void {
    const message = parseSip(text)
    if (text === KEEP_ALIVE) {
      if (!this.ignoresPings()) this.send('\r\n')
    }
    if (message && 'method' in message) this.readRequest(message)
    else if (message) this.readResponse(message)
  }

  private readRequest(message: SipRequest): void {
    const request = new ReceivedSipRequest(this, message)
    const invite = `${getHeader(message, 'Call-ID')} ${Number.parseInt(getHeader(message, 'CSeq'), 10)}`
    if (message.method === 'ACK') {
      this.invites.delete(invite)
    } else if (message.method === 'CANCEL') {
      request.respond(this.invites.has(invite) ? 200 : 481)
      this.invites.get(invite)?.cancel()
    } else {
      if (message.method === 'INVITE') this.invites.set(invite, request)
      this.onRequest(request)
    }
  }

  private readResponse(response: SipResponse): void {
    const pendingRequest = this.pendingRequests.get(getParameter(getHeader(response, 'Via'), 'branch'))
    // The response to a CANCEL has the same branch as that to its INVITE.
    if (!pendingRequest || !getHeader(response, 'CSeq').endsWith(pendingRequest.request.method)) return
    if (response.status < 200) {
      pendingRequest.onProgress(response)
      return
    }
    if (pendingRequest.request.method === 'INVITE' && response.status >= 300) {
      const headers = createFollowUpHeaders(pendingRequest.request, 'ACK', getHeader(response, 'To'))
      this.write({ ...pendingRequest.request, method: 'ACK', headers, body: '' })
    }
    pendingRequest.resolve(response)
  }
}

function withVia(request: SipRequest, branch: string): SipRequest {
  const via: SipHeaderList = [
    ['Via', `SIP/2.0/WSS pbx.invalid;branch=${branch}`],
    ['Max-Forwards', '70'],
  ]
  return { ...request, headers: [...via, ...request.headers] }
}

/** Returns the headers of a CANCEL or ACK for an INVITE. */
function createFollowUpHeaders({ headers }: SipRequest, method: string, to?: string): SipHeaderList {
  return headers
    .filter(([name]) => ['Via', 'Max-Forwards', 'From', 'To', 'Call-ID', 'CSeq'].includes(name))
    .map(([name, value]) => {
      if (name === 'CSeq') return [name, value.replace(/[A-Z]+$/, method)]
      return [name, name === 'To' && to ? to : value]
    })
}
