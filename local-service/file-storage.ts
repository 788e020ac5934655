// The file storage. Files can be downloaded from signed addresses, which expire after some seconds.
import { createHmac, randomBytes } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { sendWithRangeSupport } from './send-with-range-support'

const EXPIRED = `<?xml version="1.0" encoding="UTF-8"?>
<Error><Code>AccessDenied</Code><Message>Request has expired</Message></Error>`

interface FileOptions {
  type?: string
  /** The lifetime of the file's addresses. Default: `addressSeconds` of the storage. */
  seconds?: number
}

interface StoredFile extends FileOptions {
  name: string | RegExp
  createContent: (name: string) => Buffer
}

export class FileStorage {
  /** The lifetime of addresses that are created from now on. */
  addressSeconds = 10

  private key = randomBytes(32)
  private readonly files: StoredFile[] = []

  constructor(
    readonly origin: string,
    private readonly now: () => number,
  ) {}

  /** Adds a file, which is created when it is downloaded. A pattern stands for any number of files. */
  put(name: string | RegExp, createContent: (name: string) => Buffer, options: FileOptions = {}): void {
    this.files.push({ name, createContent, ...options })
  }

  getAddress(name: string): string {
    const seconds = this.find(name)?.seconds ?? this.addressSeconds
    const expires = String(this.now() + seconds * 1000)
    const query = new URLSearchParams({ expires, signature: this.sign(name, expires) })
    return `${this.origin}/${encodeURIComponent(name)}?${query}`
  }

  /** Invalidates all existing addresses. */
  expireAddresses(): void {
    this.key = randomBytes(32)
  }

  readonly handleRequest = async (
    request: IncomingMessage,
    response: ServerResponse,
    address: URL,
  ): Promise<void> => {
    const name = decodeURIComponent(address.pathname.slice(1))
    const expires = address.searchParams.get('expires') ?? ''
    const isSigned = address.searchParams.get('signature') === this.sign(name, expires)
    const file = isSigned && Number(expires) > this.now() ? this.find(name) : undefined
    response.setHeader('Access-Control-Allow-Origin', '*')
    // The browser's cache would keep the file on the disk after a log-out.
    response.setHeader('Cache-Control', 'no-store')
    if (!file) {
      response.writeHead(403, { 'Content-Type': 'application/xml' }).end(EXPIRED)
      return
    }
    response.setHeader('Content-Type', file.type ?? 'application/octet-stream')
    sendWithRangeSupport(request, response, file.createContent(name))
  }

  private find(name: string): StoredFile | undefined {
    return this.files.find(file => (file.name instanceof RegExp ? file.name.test(name) : file.name === name))
  }

  private sign(name: string, expires: string): string {
    return createHmac('sha256', this.key).update(`${name} ${expires}`).digest('hex')
  }
}
