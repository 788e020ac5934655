// Keeps the files of the service. Whoever has a signed address may read one, for some seconds.
import { createHmac, randomBytes } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'

export const STORAGE_PATH = '/storage/'

const EXPIRED = `<?xml version="1.0" encoding="UTF-8"?>
<Error><Code>AccessDenied</Code><Message>Request has expired</Message></Error>`

export class FileStorage {
  /** Applies to the addresses given from now on. */
  addressSeconds = 10

  private key = randomBytes(32)

  constructor(
    private readonly files: Readonly<Record<string, Buffer>>,
    private readonly origin: string,
    private readonly now: () => number,
  ) {}

  getAddress(name: string): string {
    const expires = String(this.now() + this.addressSeconds * 1000)
    const query = new URLSearchParams({ expires, signature: this.sign(name, expires) })
    return `${this.origin}${STORAGE_PATH}${encodeURIComponent(name)}?${query}`
  }

  /** Every address given so far is over at once. */
  expireAddresses(): void {
    this.key = randomBytes(32)
  }

  readonly answer = async (
    _request: IncomingMessage,
    response: ServerResponse,
    address: URL,
  ): Promise<void> => {
    const name = decodeURIComponent(address.pathname.slice(STORAGE_PATH.length))
    const expires = address.searchParams.get('expires') ?? ''
    const isSigned = address.searchParams.get('signature') === this.sign(name, expires)
    const file = isSigned && Number(expires) > this.now() ? this.files[name] : undefined
    response
      .writeHead(file ? 200 : 403, {
        'Access-Control-Allow-Origin': '*',
        'Content-Type': file ? 'application/octet-stream' : 'application/xml',
      })
      .end(file ?? EXPIRED)
  }

  private sign(name: string, expires: string): string {
    return createHmac('sha256', this.key).update(`${name} ${expires}`).digest('hex')
  }
}
