// Serves the pages of an installed app under a private URL scheme.
import { readFile } from 'node:fs/promises'
import { extname, isAbsolute, join, relative, sep } from 'node:path'
import { logToMainPage } from './log'

export const BUNDLE_SCHEME = 'vururarevod'
export const BUNDLE_ORIGIN = `${BUNDLE_SCHEME}://bundle`

const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.mjs': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
}

interface BundleOptions {
  /** The folder that holds the pages. */
  root: string
  isVerbose: boolean
}

export async function handleBundleRequest(address: string, options: BundleOptions): Promise<Response> {
  if (options.isVerbose) logToMainPage(`Received request for: ${address}`)
  const { host, pathname } = new URL(address)
  return host === 'bundle' ? serveBundleFile(pathname, options) : createErrorResponse(400, 'Bad Request')
}

async function serveBundleFile(path: string, { root, isVerbose }: BundleOptions): Promise<Response> {
  // Paths without a file extension are routes of the app.
  const file = join(root, extname(path) ? path : 'index.html')
  const relativePath = relative(root, file)
  if (relativePath === '..' || relativePath.startsWith(`..${sep}`) || isAbsolute(relativePath))
    return createErrorResponse(400, 'Bad Request')
  if (isVerbose) logToMainPage(`Serving file: ${file}`)
  try {
    const [content, policy] = await Promise.all([
      readFile(file),
      readFile(join(root, 'page-policy.txt'), 'utf8'),
    ])
    // `Response` would copy a buffer, which takes as long as reading the file.
    const body = new ReadableStream({
      start(controller) {
        controller.enqueue(content)
        controller.close()
      },
    })
    return new Response(body, {
      headers: {
        'content-type': CONTENT_TYPES[extname(file)] ?? 'application/octet-stream',
        'content-length': String(content.length),
        'content-range': `bytes 0-${content.length - 1}/${content.length}`,
        'accept-ranges': 'bytes',
        'content-security-policy': policy,
      },
    })
  } catch (error) {
    logToMainPage(`Error reading file: ${error instanceof Error ? error.message : error}`)
    return createErrorResponse(404, 'File not found')
  }
}

function createErrorResponse(status: number, body: string): Response {
  return new Response(body, { status, headers: { 'content-type': 'text/html' } })
}
