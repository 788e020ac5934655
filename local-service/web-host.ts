// The web app's host. Serves the built pages with the settings of this run, and the version file.
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { createContentSecurityPolicy } from '../renderer/core/platform/content-security-policy'
import usualSettings from '../renderer/core/platform/deployment.json' with { type: 'json' }
import { type Addresses, createLocalDeployment, type ExternalServiceOptions } from './deployment'
import { sendWithRangeSupport } from './send-with-range-support'

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

/** The folder for files with a hash in their name. */
const HASHED_FILES = '/assets/'

interface WebHost {
  /** The folder of the built pages. */
  pages: string | undefined
  addresses: Addresses
  externalServices: ExternalServiceOptions
  /** A newer release that a test has announced. Without one the build's own version file is served. */
  release: { version?: string }
  now: () => number
}

export function createPageRequestHandler({ pages, addresses, externalServices, release, now }: WebHost) {
  const policy = createContentSecurityPolicy(
    createLocalDeployment(usualSettings, addresses, externalServices),
  )

  return async (request: IncomingMessage, response: ServerResponse, address: URL): Promise<void> => {
    const { status = 200, path, body } = await findPage(decodeURIComponent(address.pathname))
    response.setHeaders(
      new Headers({
        'Content-Type': TYPES[extname(path)] ?? 'application/octet-stream',
        'Cache-Control':
          status === 200 && path.startsWith(HASHED_FILES)
            ? 'public, max-age=31536000, immutable'
            : 'no-cache',
        'Content-Security-Policy': policy,
        'X-Content-Type-Options': 'nosniff',
        Date: new Date(now()).toUTCString(),
      }),
    )
    if (status === 200) sendWithRangeSupport(request, response, Buffer.from(body))
    else response.writeHead(status).end(body)
  }

  /** Returns a file of the build, or the page for the path of a route. */
  async function findPage(path: string): Promise<{ status?: number; path: string; body: string | Buffer }> {
    if (path === '/version_info.json' && release.version) return { path, body: JSON.stringify(release) }
    if (path === '/page-policy.txt') return { path, body: policy }
    const file = await readPage(path)
    if (file) return { path, body: extname(path) === '.html' ? insertSettings(file.toString()) : file }
    if (path.startsWith(HASHED_FILES)) return { status: 404, path: 'missing.txt', body: 'Not found.' }
    if (path !== '/index.html') return findPage('/index.html')
    return { status: 404, path: 'missing.txt', body: 'The pages are not built: npm run build' }
  }

  async function readPage(path: string): Promise<Buffer | undefined> {
    // An absolute path keeps no `..`, so nothing outside the folder can be named.
    return pages ? readFile(join(pages, normalize(path))).catch(() => undefined) : undefined
  }

  function insertSettings(html: string): string {
    return html.replace(
      /(<script[^>]* id="deployment"[^>]*>)(.*?)(<\/script>)/s,
      (_all, start: string, settings: string, end: string) => {
        const local = createLocalDeployment(JSON.parse(settings), addresses, externalServices)
        return `${start}${JSON.stringify(local).replaceAll('<', '\\u003c')}${end}`
      },
    )
  }
}
