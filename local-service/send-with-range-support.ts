import type { IncomingMessage, ServerResponse } from 'node:http'

/** Sends the content, or a part of it for a range request, which players send to seek in a recording. */
export function sendWithRangeSupport(
  request: IncomingMessage,
  response: ServerResponse,
  content: Buffer,
): void {
  response.setHeader('Accept-Ranges', 'bytes')
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '') ?? []
  if (from === undefined) {
    response.writeHead(200, { 'Content-Length': content.length }).end(content)
    return
  }
  const part = content.subarray(Number(from), to ? Number(to) + 1 : undefined)
  const range = part.length > 0 ? `${from}-${Number(from) + part.length - 1}` : '*'
  response
    .writeHead(part.length > 0 ? 206 : 416, {
      'Content-Length': part.length,
      'Content-Range': `bytes ${range}/${content.length}`,
    })
    .end(part)
}
