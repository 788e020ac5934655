// Shared code of the services for analytics, crash reports and logs. They receive requests from other origins, often
// compressed.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { gunzipSync } from 'node:zlib'

/** Returns the decompressed body of a request. It is empty for preflight requests. */
export async function readText(request: IncomingMessage): Promise<string> {
  const body = await buffer(request)
  const isCompressed = body[0] === 0x1f && body[1] === 0x8b
  return (isCompressed ? gunzipSync(body) : body).toString()
}

export function sendJson(
  request: IncomingMessage,
  response: ServerResponse,
  body: unknown,
  status = 200,
): void {
  response
    .writeHead(status, {
      'Access-Control-Allow-Origin': '*',
      'Access-Control-Allow-Headers': request.headers['access-control-request-headers'] ?? '*',
      'Content-Type': 'application/json',
    })
    .end(JSON.stringify(body))
}
