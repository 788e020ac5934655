// Replaces Electron's `protocol`. Chromium can't load a private scheme, so pages are loaded from
// `http://<host>.localhost`, and a loopback server passes these requests to the handler of the program. The address has
// no port, because the storage of a page belongs to its origin and must be the same at the next start.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import type { CustomScheme, Protocol } from 'electron'
import { app } from './app'

type Handler = Parameters<Protocol['handle']>[1]

let registered: CustomScheme | undefined
const handlers = new Map<string, Handler>()

class PrivateScheme
  implements Pick<Protocol, 'registerSchemesAsPrivileged' | 'handle' | 'unhandle' | 'isProtocolHandled'>
{
  registerSchemesAsPrivileged(schemes: CustomScheme[]): void {
    if (app.isReady())
      throw new Error('protocol.registerSchemesAsPrivileged should be called before app is ready')
    if (schemes.length > 1) throw new Error('The stand-in serves a single private scheme')
    registered = schemes[0]
  }

  handle(scheme: string, handler: Handler): void {
    if (!app.isReady()) throw new Error('Session can only be received when app is ready')
    if (handlers.has(scheme)) throw new Error(`Failed to register protocol: ${scheme}`)
    handlers.set(scheme, handler)
  }

  unhandle(scheme: string): void {
    handlers.delete(scheme)
  }

  isProtocolHandled(scheme: string): boolean {
    return handlers.has(scheme)
  }
}

export const protocol = new PrivateScheme()

/**
 * Returns the suffix of the hosts that replace the private scheme. Chromium treats `.localhost` as a secure context,
 * but not `.private`.
 */
function getHostSuffix(): string {
  return registered?.privileges?.secure ? '.localhost' : '.private'
}

const BLOB = 'blob:'

export function toBrowserUrl(url: string): string {
  if (url.startsWith(BLOB)) return BLOB + toBrowserUrl(url.slice(BLOB.length))
  const scheme = `${registered?.scheme}://`
  return url.startsWith(scheme)
    ? url.slice(scheme.length).replace(/^[^/?#]*/, host => `http://${host}${getHostSuffix()}`)
    : url
}

export function toPrivateSchemeUrl(url: string): string {
  if (url.startsWith(BLOB)) return BLOB + toPrivateSchemeUrl(url.slice(BLOB.length))
  const [, host, rest] = /^http:\/\/([^/:?#]*)\.(?:localhost|private)((?:[/?#].*)?)$/s.exec(url) ?? []
  return host === undefined || !registered ? url : `${registered.scheme}://${host}${rest}`
}

/**
 * Returns the suffix of the hosts whose files pages can't load with `fetch`, because the scheme isn't registered for
 * that. Returns an empty text if there are none.
 */
export function getHostSuffixWithoutFetchSupport(): string {
  return registered && !registered.privileges?.supportFetchAPI ? getHostSuffix() : ''
}

export async function handlePrivateSchemeRequest(
  incoming: IncomingMessage,
  outgoing: ServerResponse,
): Promise<void> {
  const url = toPrivateSchemeUrl(`http://${incoming.headers.host}${incoming.url}`)
  const handler = handlers.get(registered?.scheme ?? '')
  if (!handler) throw new Error(`Nothing serves ${url}`)
  const { method = 'GET' } = incoming
  const headers = new Headers()
  for (const [name, value] of Object.entries(incoming.headers)) headers.set(name, String(value))
  const body = method === 'GET' || method === 'HEAD' ? null : await buffer(incoming)
  const response = await handler(new Request(url, { method, headers, body }))
  outgoing.writeHead(response.status, {
    'cache-control': 'no-cache',
    ...Object.fromEntries(response.headers),
  })
  outgoing.end(Buffer.from(await response.arrayBuffer()))
}
