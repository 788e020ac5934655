// The web app's own host: the built pages with the settings of this run inside, and the version beside them.
import { readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join, normalize, resolve } from 'node:path'
import { type Companions, pointAtLocalService } from './deployment'

const manifest: { version: string } = JSON.parse(
  readFileSync(resolve(import.meta.dirname, '../package.json'), 'utf8'),
)

const TYPES: Record<string, string> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.mjs': 'text/javascript',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

/** Where the build puts the files whose names change with their content. */
const HASHED_FILES = '/assets/'

interface WebHost {
  /** The folder of the built pages. */
  pages: string | undefined
  apiUrl: string
  webUrl: string
  /** Where its softphones may connect. */
  pbxUrl: string | undefined
  companions: Companions
  now: () => number
}

export function createWebHost({ pages, apiUrl, webUrl, pbxUrl = '', companions, now }: WebHost) {
  const policy = [
    "default-src 'self'",
    // The decoders of scanned documents are WebAssembly.
    `script-src 'self' 'wasm-unsafe-eval' ${companions.hasSupportChat ? apiUrl : ''}`,
    "style-src 'self'",
    `connect-src 'self' blob: ${apiUrl} ${apiUrl.replace('http:', 'ws:')} ${pbxUrl}`,
    `img-src 'self' data: blob: ${apiUrl}`,
    `media-src 'self' blob: ${apiUrl}`,
    // Frames hold a document while it is printed, and follow links that open the desktop app: the page stays.
    "frame-src 'self' blob: vantri:",
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'self'",
    "frame-ancestors 'none'",
  ].join('; ')

  return async (_request: IncomingMessage, response: ServerResponse, address: URL): Promise<void> => {
    const { status = 200, path, body } = await findPage(decodeURIComponent(address.pathname))
    response
      .writeHead(status, {
        'Content-Type': TYPES[extname(path)] ?? 'application/octet-stream',
        'Cache-Control':
          status === 200 && path.startsWith(HASHED_FILES)
            ? 'public, max-age=31536000, immutable'
            : 'no-cache',
        'Content-Security-Policy': policy,
        'X-Content-Type-Options': 'nosniff',
        Date: new Date(now()).toUTCString(),
      })
      .end(body)
  }

  /** A file of the build, or, for the address of a screen, the page that draws it. */
  async function findPage(path: string): Promise<{ status?: number; path: string; body: string | Buffer }> {
    if (path === '/version_info.json') return { path, body: JSON.stringify({ version: manifest.version }) }
    const file = await readPage(path)
    if (file) return { path, body: extname(path) === '.html' ? putSettings(file.toString()) : file }
    if (path.startsWith(HASHED_FILES)) return { status: 404, path: 'missing.txt', body: 'Not found.' }
    if (path !== '/index.html') return findPage('/index.html')
    return { status: 404, path: 'missing.txt', body: 'The pages are not built: npm run build' }
  }

  async function readPage(path: string): Promise<Buffer | undefined> {
    // An absolute path keeps no `..`, so nothing outside the folder can be named.
    return pages ? readFile(join(pages, normalize(path))).catch(() => undefined) : undefined
  }

  function putSettings(html: string): string {
    return html.replace(
      /(<script[^>]* id="deployment"[^>]*>)(.*?)(<\/script>)/s,
      (_all, start: string, settings: string, end: string) => {
        const local = pointAtLocalService(JSON.parse(settings), apiUrl, webUrl, companions)
        return `${start}${JSON.stringify(local).replaceAll('<', '\\u003c')}${end}`
      },
    )
  }
}
