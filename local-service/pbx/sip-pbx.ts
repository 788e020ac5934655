// The PBX of the local service. Softphones register over a secure WebSocket, and call each other and simulated external
// phones.
import { createServer, type Server } from 'node:https'
import { PemConverter, SubjectAlternativeNameExtension, X509CertificateGenerator } from '@peculiar/x509'
import { WebSocketServer } from 'ws'
import type { Seed, SeedExtension } from '../seed'
import type { RenewalOptions } from './app-call'
import type { SimulatedNetwork } from './audio-connection'
import type { HistoryEntryStarter } from './call-history'
import { Exchange } from './exchange'
import { type DialExtension, type ExternalCallOptions, ExternalPhone } from './external-phone'
import { listenOnLoopback } from './loopback'
import { Registrar } from './registrar'
import { type ReceivedSipRequest, type RequestHandlersByDialog, SipConnection } from './sip-connection'
import { type SipFault, SipFaultInjector } from './sip-faults'
import type { SipRequest } from './sip-message'

/** The port to which all softphones connect. */
const PORT = 7443
const MAX_STORED_REQUESTS = 10_000

export class SipPbx {
  readonly faults = new SipFaultInjector()
  /** The latest 10,000 requests of the apps, the oldest first. */
  readonly requests: SipRequest[] = []
  /** Reports calls to the call history, which replaces this function. */
  startHistoryEntry: HistoryEntryStarter = () => ({ answer: () => {}, end: () => {} })

  /** Returns whether a number is blocked. The records of blocked numbers replace this function. */
  isBlocked: (number: string, pbxId: number) => boolean = () => false

  /** CSV files to serve, by path. This is the only HTTPS server of the local service. */
  readonly documents = new Map<string, { name: string; text: string }>()

  /** Simulates a PBX that doesn't respond to keep-alive messages. */
  ignoresPings = false

  private readonly network: SimulatedNetwork = { isPaused: false }
  private server: Server | undefined
  private readonly connections = new Set<SipConnection>()
  private readonly dialogs: RequestHandlersByDialog = new Map()
  private isUnreachable = false
  private readonly exchanges = new Map<number, Exchange>()
  private readonly externalPhones = new Map<string, ExternalPhone>()
  readonly registrar: Registrar

  constructor(
    /** The only address on which it listens. `open` replaces it if the machine doesn't have it. */
    public host: string,
    private readonly seed: Seed,
  ) {
    this.registrar = new Registrar(username => seed.extensions.find(({ uuid }) => uuid === username))
  }

  /** The address for softphones. */
  get url(): string {
    return `wss://${this.host}:${PORT}`
  }

  /** Opens the port of the PBX, and accepts connections. */
  async open(): Promise<void> {
    const server = createServer(await createCertificate(this.host), (request, response) => {
      const document = this.documents.get(request.url ?? '')
      if (document) {
        response
          .writeHead(200, {
            'Access-Control-Allow-Origin': '*',
            'Content-Type': 'text/csv; charset=utf-8',
            'Content-Disposition': `attachment; filename="${document.name}"`,
          })
          .end(document.text)
        return
      }
      response
        .writeHead(200, { 'Content-Type': 'text/plain; charset=utf-8' })
        .end('This browser trusts the local PBX now. Back in the app, the phone connects by itself.')
    })
    this.server = server
    this.host = await listenOnLoopback(server, PORT, this.host)
    const sockets = new WebSocketServer({
      server,
      handleProtocols: () => 'sip',
      verifyClient: () => !this.isUnreachable,
    })
    sockets.on('connection', socket => {
      const connection = new SipConnection(
        socket,
        this.dialogs,
        request => this.receive(request),
        () => this.ignoresPings,
      )
      this.connections.add(connection)
      connection.closed.addEventListener('abort', () => this.connections.delete(connection))
    })
  }

  /** Ends all calls and connections, and closes the port. */
  async close(): Promise<void> {
    this.stop()
    const { server } = this
    const closed = new Promise<void>(resolve => server?.close(() => resolve()) ?? resolve())
    server?.closeAllConnections()
    await closed
  }

  /**
   * Simulates an outage: ends all calls and connections without notice, and rejects new ones until `start` is called.
   * The port stays open, because another PBX may be waiting for it.
   */
  stop(): void {
    this.closeConnections()
    for (const exchange of this.exchanges.values()) exchange.dropCalls()
    for (const phone of this.externalPhones.values()) phone.hangUp()
  }

  /** Accepts connections again after `stop`. */
  start(): void {
    this.isUnreachable = false
  }

  /** Delays SIP messages and drops audio until the returned function is called. Connections and calls stay open. */
  pause(): () => void {
    this.network.isPaused = true
    const resumeConnections = this.pauseConnections()
    return () => {
      this.network.isPaused = false
      resumeConnections()
    }
  }

  /** Delays all SIP messages until the returned function is called. Connections stay open, and the audio continues. */
  pauseConnections(): () => void {
    const resumes = [...this.connections].map(connection => connection.pause())
    return () => {
      for (const resume of resumes) resume()
    }
  }

  /** Closes all SIP connections, and rejects new ones until the returned function is called. Calls continue. */
  closeConnections(): () => void {
    this.isUnreachable = true
    for (const connection of this.connections) connection.close()
    return () => {
      this.isUnreachable = false
    }
  }

  /** Renews all connected calls, as many PBXs do regularly. Resolves to the statuses of the responses. */
  async renewCalls(options: RenewalOptions = {}): Promise<number[]> {
    const exchanges = [...this.exchanges.values()]
    return (await Promise.all(exchanges.map(exchange => exchange.renewCalls(options)))).flat()
  }

  /** Returns the external phone with this number, which is created at first use. */
  getExternalPhone(number: string, name?: string): ExternalPhone {
    const phone = this.externalPhones.get(number) ?? new ExternalPhone(number, this.dialExtension)
    phone.name = name ?? phone.name
    this.externalPhones.set(number, phone)
    return phone
  }

  /**
   * Handles "click to call": rings the phones of the extension and then connects the one that answers with the number.
   */
  connect(extension: SeedExtension, number: string, call: ExternalCallOptions): void {
    void this.getExchange(extension.pbx_id).connect(extension, number, call)
  }

  /** Returns the status of a call on these PBXs, by the uuid that apps and realtime events use. */
  getCallStatus(uuid: string, pbxIds: number[]): 'in-progress' | 'completed' | undefined {
    const statuses = pbxIds.map(id => this.exchanges.get(id)?.getCallStatus(uuid))
    return statuses.find(status => status !== undefined)
  }

  private receive(request: ReceivedSipRequest): void {
    this.requests.push(request.message)
    if (this.requests.length > MAX_STORED_REQUESTS) this.requests.shift()
    const sender = this.registrar.findSender(request)
    const fault = this.faults.consume({ kind: request.kind, extension: sender?.number })
    if (fault) this.applyFault(request, fault)
    else if (request.message.method === 'REGISTER') this.registrar.register(request)
    else if (request.dialogHandler) request.dialogHandler(request)
    else this.handleNewRequest(request, sender ?? this.registrar.authenticate(request))
  }

  private applyFault(request: ReceivedSipRequest, { status, reason }: SipFault): void {
    if (status === 407) this.registrar.challenge(request, 407)
    else if (status) request.respond(status, reason ? { reason } : {})
  }

  /** Handles a request outside a dialog. */
  private handleNewRequest(request: ReceivedSipRequest, sender: SeedExtension | undefined): void {
    const { method } = request.message
    if (!sender) this.registrar.challenge(request, 407)
    else if (request.isInDialog) request.respond(481)
    else if (method === 'INVITE') void this.getExchange(sender.pbx_id).handleCall(request, sender)
    else if (method === 'SUBSCRIBE') this.getExchange(sender.pbx_id).subscribe(request)
    else request.respond(501)
  }

  private getExchange(pbxId: number): Exchange {
    const existingExchange = this.exchanges.get(pbxId)
    if (existingExchange) return existingExchange
    const isOfPbx = (entry: { pbx_id: number }) => entry.pbx_id === pbxId
    const exchange = new Exchange({
      network: this.network,
      // Administrators can add extensions, so the list is read each time.
      listExtensions: () => this.seed.extensions.filter(isOfPbx),
      parkingLots: this.seed.parkingLots.filter(isOfPbx).map(({ number }) => number),
      registrar: this.registrar,
      findExternalPhone: number => this.getExternalPhone(number),
      faults: this.faults,
      startHistoryEntry: call => this.startHistoryEntry(call),
    })
    this.exchanges.set(pbxId, exchange)
    return exchange
  }

  private readonly dialExtension: DialExtension = async (phone, callee, call) => {
    const { users, extensions } = this.seed
    const person = users.find(({ username }) => username === callee)
    const extension = extensions.find(({ uuid, user_id }) => uuid === callee || user_id === person?.id)
    const isBlocked = extension && this.isBlocked(phone.number, extension.pbx_id)
    if (extension && !isBlocked) {
      return this.getExchange(extension.pbx_id).handleExternalCall(phone, extension, call)
    }
    phone.hangUp()
    return isBlocked ? 603 : 404
  }
}

/** Creates a self-signed certificate. Chromium only lets the user accept one that contains an extension. */
async function createCertificate(host: string): Promise<{ cert: string; key: string }> {
  const algorithm = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
  const keys = await crypto.subtle.generateKey(algorithm, true, ['sign', 'verify'])
  const certificate = await X509CertificateGenerator.createSelfSigned({
    name: 'CN=Local PBX',
    keys,
    signingAlgorithm: algorithm,
    extensions: [new SubjectAlternativeNameExtension([{ type: 'ip', value: host }])],
  })
  const key = await crypto.subtle.exportKey('pkcs8', keys.privateKey)
  return { cert: certificate.toString('pem'), key: PemConverter.encode(key, 'private key') }
}
