// Handles API requests: records each one, applies faults and calls the route.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { buffer } from 'node:stream/consumers'
import { setTimeout as wait } from 'node:timers/promises'
import type { FaultInjector } from './faults'
import { createRouteFinder, type FoundRoute, HttpError, type RouteRequest, type Routes } from './route-table'
import type { UserAccounts } from './user-accounts'

/** A received request. Preflight requests of the browser are not recorded. */
export interface ReceivedRequest {
  method: string
  path: string
  /** The query string as it was sent, including the question mark. */
  search: string
  query: Record<string, string>
  body: unknown
  /** The token in the `Authorization` header. */
  token: string | undefined
  /** The status of the response; `undefined` until it is sent. */
  status: number | undefined
}

const MAX_STORED_REQUESTS = 10_000

const CROSS_ORIGIN_HEADERS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Expose-Headers': 'Retry-After',
}

const RESPONSE_HEADERS = {
  ...CROSS_ORIGIN_HEADERS,
  // The browser's cache would keep names and texts of patients on the disk after a log-out.
  'Cache-Control': 'no-store',
}

const PREFLIGHT_HEADERS = {
  ...CROSS_ORIGIN_HEADERS,
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
  'Access-Control-Allow-Headers':
    'Authorization, Content-Type, x-vantri-app, x-vantri-app-version, traceparent, sentry-trace, baggage',
  'Access-Control-Max-Age': '600',
}

interface ApiContext {
  routes: Routes
  accounts: UserAccounts
  faults: FaultInjector
  /** Each received request is added to this list. */
  requests: ReceivedRequest[]
  /** Aborted when the service stops, which ends pending requests. */
  stopping: AbortSignal
}

interface ApiResponse {
  status: number
  body: unknown
  headers?: Record<string, string>
}

export function createApi({ routes, accounts, faults, requests, stopping }: ApiContext) {
  const findRoute = createRouteFinder(routes)

  return async (request: IncomingMessage, response: ServerResponse, address: URL): Promise<void> => {
    if (request.method === 'OPTIONS') {
      response.writeHead(204, PREFLIGHT_HEADERS).end()
      return
    }
    const received = await readRequest(request, address)
    requests.push(received)
    if (requests.length > MAX_STORED_REQUESTS) requests.shift()
    const found = findRoute(received.method, received.path)
    const fault = faults.consume(found?.name)
    if (fault?.kind === 'silence') return
    if (fault?.kind === 'break') {
      if (fault.isProcessed) await findResponse(found, received, address)
      // Browsers repeat a request automatically if its connection closes before the first byte.
      response.writeHead(200, { ...RESPONSE_HEADERS, 'Content-Length': '100' })
      response.write('{', () => request.socket.destroy())
      return
    }
    const delayMs = fault?.kind === 'delay' ? fault.milliseconds : fault?.kind === 'respond' && fault.afterMs
    if (delayMs) await wait(delayMs, undefined, { signal: stopping })
    let result: ApiResponse = fault?.kind === 'respond' ? fault : await findResponse(found, received, address)
    if (fault?.kind === 'reshape' && result.status === 200) {
      result = { ...result, body: fault.change(result.body) }
    }
    received.status = result.status
    response
      .writeHead(result.status, {
        ...RESPONSE_HEADERS,
        'Content-Type': 'application/json',
        ...result.headers,
      })
      .end(JSON.stringify(result.body))
  }

  async function findResponse(
    found: FoundRoute | undefined,
    received: ReceivedRequest,
    address: URL,
  ): Promise<ApiResponse> {
    try {
      if (!found) throw createUnknownRouteError(received)
      const { route, parameter } = found
      const read = (field: string) => readField(received.body, field)
      const { body: sent } = received
      const routeRequest: RouteRequest = {
        parameter,
        address,
        read,
        body: sent,
        text: field => readTextField(sent, field),
      }
      const body = await (typeof route === 'function'
        ? route({ ...routeRequest, person: accounts.findByAccessToken(received.token) })
        : route.withoutToken(routeRequest))
      return { status: body === undefined ? 204 : 200, body }
    } catch (error) {
      if (error instanceof HttpError) return error
      throw error
    }
  }
}

/** Creates the 404 for a request without a route, and logs a warning: usually, the route is not implemented yet. */
function createUnknownRouteError({ method, path }: ReceivedRequest): HttpError {
  const message = `No file in local-service/records/ answers ${method} ${path} yet.`
  console.warn(message)
  return new HttpError(404, { message })
}

async function readRequest(request: IncomingMessage, address: URL): Promise<ReceivedRequest> {
  const content = await buffer(request)
  return {
    method: request.method ?? '',
    path: address.pathname,
    search: address.search,
    query: Object.fromEntries(address.searchParams),
    body: await readBody(content, request.headers['content-type'] ?? ''),
    token: request.headers.authorization?.replace(/^Bearer /, ''),
    status: undefined,
  }
}

async function readBody(content: Buffer, type: string): Promise<unknown> {
  if (type.startsWith('multipart/form-data')) return readForm(content, type)
  return type.startsWith('application/json') ? parseJson(content.toString()) : content.toString()
}

/** Returns the fields of a form by name. Files are always in an array. */
async function readForm(content: Buffer, type: string): Promise<Record<string, string | File[]>> {
  const form = await new Response(new Uint8Array(content), { headers: { 'Content-Type': type } }).formData()
  const readPart = (name: string, value: string | File) =>
    typeof value === 'string' ? value : form.getAll(name).filter(file => typeof file !== 'string')
  return Object.fromEntries([...form].map(([name, value]) => [name, readPart(name, value)]))
}

/** Returns the parsed JSON, or the text itself if it is invalid. */
function parseJson(content: string): unknown {
  try {
    return JSON.parse(content)
  } catch {
    return content
  }
}

function readField(body: unknown, field: string): unknown {
  return typeof body === 'object' && body ? Reflect.get(body, field) : undefined
}

function readTextField(body: unknown, field: string): string {
  const value = readField(body, field)
  if (typeof value !== 'string') throw new HttpError(400, { message: `${field} is missing.` })
  return value
}
