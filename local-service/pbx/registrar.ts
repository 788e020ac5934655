// Manages the registered apps of the extensions, and checks their passwords.
import { createHash, randomUUID } from 'node:crypto'
import type { SeedExtension } from '../seed'
import type { ReceivedSipRequest, SipConnection } from './sip-connection'
import { getHeader, getParameter, getUri, type SipHeaderList } from './sip-message'

/** A registered app. */
export interface RegisteredApp {
  extension: SeedExtension
  connection: SipConnection
  contact: string
  expiresAt: number
}

/** Returns the domain of all SIP addresses of a PBX. */
export function getSipDomain({ pbx_id }: { pbx_id: number }): string {
  return `pbx-${pbx_id}.vantri.example`
}

const REGISTRATION_SECONDS = 60

export class Registrar {
  /** The hash algorithm for authentication. Apps only support MD5. */
  digestAlgorithm: 'MD5' | 'SHA-256' = 'MD5'

  private readonly nonce = randomUUID()
  /** Registered apps by contact, which is random for each app. */
  private readonly phones = new Map<string, RegisteredApp>()

  constructor(private readonly findExtension: (username: string) => SeedExtension | undefined) {}

  /** Returns the extension of the app that has sent the request, if it is registered. */
  findSender({ connection }: ReceivedSipRequest): SeedExtension | undefined {
    return this.activePhones.find(phone => phone.connection === connection)?.extension
  }

  findPhones(extension: SeedExtension): RegisteredApp[] {
    return this.activePhones.filter(phone => phone.extension === extension)
  }

  register(request: ReceivedSipRequest): void {
    const extension = this.authenticate(request)
    if (!extension) {
      this.challenge(request)
      return
    }
    const header = getHeader(request.message, 'Contact')
    const isUnregistering = (getParameter(header, 'expires') || getHeader(request.message, 'Expires')) === '0'
    const contact = getUri(header)
    const seconds = isUnregistering ? 0 : REGISTRATION_SECONDS
    const expiresAt = performance.now() + seconds * 1000
    this.phones.set(contact, { extension, connection: request.connection, contact, expiresAt })
    request.respond(200, { headers: [['Contact', `<${contact}>;expires=${seconds}`]] })
  }

  /** Requests authentication: with 401 for a registration and 407 for other requests. */
  challenge(request: ReceivedSipRequest, status: 401 | 407 = 401): void {
    const domain = /@([^>;]+)/.exec(getHeader(request.message, 'From'))?.[1] ?? ''
    const value = `Digest realm="${domain}", nonce="${this.nonce}", algorithm=${this.digestAlgorithm}, qop="auth"`
    const headers: SipHeaderList = [[status === 401 ? 'WWW-Authenticate' : 'Proxy-Authenticate', value]]
    request.respond(status, { headers })
  }

  /** Returns the extension if the request is authenticated with its password. */
  authenticate({ message }: ReceivedSipRequest): SeedExtension | undefined {
    const authorization = getHeader(message, 'Authorization') || getHeader(message, 'Proxy-Authorization')
    const read = (name: string) => getParameter(authorization, name)
    const extension = this.findExtension(read('username'))
    if (!extension || read('nonce') !== this.nonce) return undefined
    const credentialsHash = hash(read('username'), read('realm'), extension.sip_password)
    const requestHash = hash(message.method, read('uri'))
    const expected = hash(credentialsHash, this.nonce, read('nc'), read('cnonce'), read('qop'), requestHash)
    return read('response') === expected ? extension : undefined
  }

  private get activePhones(): RegisteredApp[] {
    for (const { contact, expiresAt, connection } of this.phones.values()) {
      if (expiresAt <= performance.now() || connection.closed.aborted) this.phones.delete(contact)
    }
    return [...this.phones.values()]
  }
}

function hash(...parts: string[]): string {
  return createHash('md5').update(parts.join(':')).digest('hex')
}
