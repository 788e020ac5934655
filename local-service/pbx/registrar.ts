// Which apps are there for an extension, and whether they know its password.
import { createHash, randomUUID } from 'node:crypto'
import type { SeedExtension } from '../seed'
import type { ArrivedRequest, SipLine } from './sip-line'
import { getHeader, getParameter, getUri, type SipHeaders } from './sip-message'

/** An app that can be rung. */
export interface Phone {
  extension: SeedExtension
  line: SipLine
  contact: string
  expiresAt: number
}

/** Of all the addresses of one PBX. */
export function getSipDomain({ pbx_id }: { pbx_id: number }): string {
  return `pbx-${pbx_id}.vantri.example`
}

const REGISTRATION_SECONDS = 60

export class Registrar {
  /** How passwords are to be hashed. Apps can sign in with MD5 only. */
  digestAlgorithm: 'MD5' | 'SHA-256' = 'MD5'

  private readonly nonce = randomUUID()
  /** By contact, which every app draws by chance. */
  private readonly phones = new Map<string, Phone>()

  constructor(private readonly findExtension: (username: string) => SeedExtension | undefined) {}

  /** Whose app it is that sent this; nobody's until it has registered there. */
  findSender({ line }: ArrivedRequest): SeedExtension | undefined {
    return this.living.find(phone => phone.line === line)?.extension
  }

  findPhones(extension: SeedExtension): Phone[] {
    return this.living.filter(phone => phone.extension === extension)
  }

  register(request: ArrivedRequest): void {
    const extension = this.authenticate(request)
    if (!extension) {
      this.challenge(request)
      return
    }
    const header = getHeader(request.message, 'Contact')
    const isLeaving = (getParameter(header, 'expires') || getHeader(request.message, 'Expires')) === '0'
    const contact = getUri(header)
    const seconds = isLeaving ? 0 : REGISTRATION_SECONDS
    const expiresAt = performance.now() + seconds * 1000
    this.phones.set(contact, { extension, line: request.line, contact, expiresAt })
    request.answer(200, { headers: [['Contact', `<${contact}>;expires=${seconds}`]] })
  }

  /** Asks for a password: with 401, or with 407 where it is not about a registration. */
  challenge(request: ArrivedRequest, status: 401 | 407 = 401): void {
    const domain = /@([^>;]+)/.exec(getHeader(request.message, 'From'))?.[1] ?? ''
    const value = `Digest realm="${domain}", nonce="${this.nonce}", algorithm=${this.digestAlgorithm}, qop="auth"`
    const headers: SipHeaders = [[status === 401 ? 'WWW-Authenticate' : 'Proxy-Authenticate', value]]
    request.answer(status, { headers })
  }

  /** Whose password the request proves to know. */
  authenticate({ message }: ArrivedRequest): SeedExtension | undefined {
    const proof = getHeader(message, 'Authorization') || getHeader(message, 'Proxy-Authorization')
    const read = (name: string) => getParameter(proof, name)
    const extension = this.findExtension(read('username'))
    if (!extension || read('nonce') !== this.nonce) return undefined
    const secret = hash(read('username'), read('realm'), extension.sip_password)
    const asked = hash(message.method, read('uri'))
    const expected = hash(secret, this.nonce, read('nc'), read('cnonce'), read('qop'), asked)
    return read('response') === expected ? extension : undefined
  }

  private get living(): Phone[] {
    for (const { contact, expiresAt, line } of this.phones.values()) {
      if (expiresAt <= performance.now() || line.closed.aborted) this.phones.delete(contact)
    }
    return [...this.phones.values()]
  }
}

function hash(...parts: string[]): string {
  return createHash('md5').update(parts.join(':')).digest('hex')
}
