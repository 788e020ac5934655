// Replaces Electron's `net`, which sends the requests of the program itself.
import { EventEmitter } from 'node:events'
import { Readable } from 'node:stream'
import type { ClientRequest, ClientRequestConstructorOptions, Net } from 'electron'

/** Electron's names of network errors, by those of Node.js. */
const ERROR_NAMES: Record<string, string> = {
  ECONNREFUSED: 'ERR_CONNECTION_REFUSED',
  ECONNRESET: 'ERR_CONNECTION_RESET',
  ENOTFOUND: 'ERR_NAME_NOT_RESOLVED',
  EAI_AGAIN: 'ERR_NAME_NOT_RESOLVED',
  ETIMEDOUT: 'ERR_CONNECTION_TIMED_OUT',
}

async function send(url: string, options: RequestInit): Promise<Response> {
  try {
    return await fetch(url, options)
  } catch (error) {
    // An aborted request keeps its own error, so the reason that `closeConnection` gives to the
    // signal reaches the caller unchanged.
    if (options.signal?.aborted || !(error instanceof Error)) throw error
    // `fetch` in Node.js hides the system error in `cause`. A refused connection has the code
    // `ECONNREFUSED` there and becomes `net::ERR_CONNECTION_REFUSED`. Without a cause or a known
    // code, the lookup finds nothing and the result is `net::ERR_FAILED`.
    const code = String(Reflect.get(Object(error.cause), 'code'))
    throw new Error(`net::${ERROR_NAMES[code] ?? 'ERR_FAILED'}`, { cause: error })
  }
}

/**
 * A response without a body, such as one with status 204, has `body` null and yields no chunks, so
 * its stream simply ends.
 */
async function* readChunks({ body }: Response): AsyncGenerator<Buffer> {
  for await (const chunk of body ?? []) yield Buffer.from(chunk)
}

/**
 * A complete `url` wins over the parts. Otherwise `protocol` must bring its own colon and `path`
 * its leading slash, because only the port gets a separator here.
 */
function findAddress({ url, protocol, hostname, port, path }: ClientRequestConstructorOptions): string {
  return url ?? `${protocol}//${hostname}${port ? `:${port}` : ''}${path}`
}

type SupportedFunction = 'setHeader' | 'getHeader' | 'removeHeader' | 'write' | 'abort'

/** A request that emits `response` and `error`. */
class PendingRequest extends EventEmitter implements Pick<ClientRequest, SupportedFunction> {
  readonly #url: string
  readonly #options: RequestInit
  readonly #headers: Headers
  readonly #body: Buffer[] = []
  readonly #abort = new AbortController()
  #isAborted = false

  constructor(options: ClientRequestConstructorOptions) {
    super()
    const { method, headers, cache, redirect } = options
    this.#url = findAddress(options)
    this.#headers = new Headers(Object.entries(headers ?? {}).map(([name, value]) => [name, String(value)]))
    // `cache` and `redirect` are left out if they aren't set, so that the defaults of `fetch`
    // apply.
    this.#options = {
      method: method ?? 'GET',
      ...(cache && { cache }),
      ...(redirect && { redirect }),
      signal: this.#abort.signal,
    }
  }

  setHeader(name: string, value: string): void {
    this.#headers.set(name, value)
  }
  getHeader(name: string): string {
    return this.#headers.get(name) ?? ''
  }
  removeHeader(name: string): void {
    this.#headers.delete(name)
  }
  write(chunk: string | Buffer): void {
    // The chunk is copied, so the caller may reuse its buffer. A string is stored as UTF-8.
    this.#body.push(Buffer.from(chunk))
  }

  /**
   * Nothing is sent before this call. `#send` joins the chunks before it first waits, so the last
   * one must be added beforehand.
   */
  end(chunk?: string | Buffer): this {
    if (chunk) this.write(chunk)
    this.#send()
    return this
  }

  abort(): void {
    // Set before the signal fires, so that `#send` can recognise the failure as this abort and
    // emits neither `error` nor a second `close`.
    this.#isAborted = true
    this.#abort.abort()
    this.emit('abort')
    this.emit('close')
  }

  /** Closes the connection. The caller receives an error. */
  closeConnection(): void {
    this.#abort.abort(new Error('net::ERR_ABORTED'))
  }

  async #send(): Promise<void> {
    // The request stays in the set until `close`, which follows an abort, a failure or the end of
    // the response stream. During that time `closeAllConnections` can reach it.
    pendingRequests.add(this)
    this.once('close', () => pendingRequests.delete(this))
    try {
      const body = this.#body.length > 0 ? Buffer.concat(this.#body) : null
      const response = await send(this.#url, { ...this.#options, headers: this.#headers, body })
      const content = Readable.from(readChunks(response))
      const responseInfo = {
        statusCode: response.status,
        statusMessage: response.statusText,
        headers: Object.fromEntries(response.headers),
      }
      this.emit('response', Object.assign(content, responseInfo))
      content.on('close', () => this.emit('close'))
    } catch (error) {
      if (this.#isAborted) return
      this.emit('error', error)
      this.emit('close')
    }
  }
}

const pendingRequests = new Set<PendingRequest>()

export function closeAllConnections(): void {
  for (const request of [...pendingRequests]) request.closeConnection()
}

export const net = {
  fetch: (input: string | Request, options: RequestInit = {}) =>
    typeof input === 'string' ? send(input, options) : send(input.url, { ...options }),
  request: (options: ClientRequestConstructorOptions | string) =>
    new PendingRequest(typeof options === 'string' ? { url: options } : options),
  isOnline: () => true,
  online: true,
} satisfies Pick<Net, 'fetch' | 'isOnline' | 'online'> & { request: unknown }
