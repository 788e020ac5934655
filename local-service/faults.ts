// Simulates faults of the API. Each method that adds a fault affects the next request or the next `times` ones, and
// returns a function that removes the fault. `route` limits it to one route.
import { FaultQueue } from './fault-queue'
import type { ResponseBody, RouteName } from './route-table'

export interface FaultScope<Route extends RouteName = RouteName> {
  route?: Route
  /** The number of affected requests. Default: 1; `Infinity` lasts until the fault is removed. */
  times?: number
  /** The number of requests that succeed before the fault. Default: 0. */
  skip?: number
}

/** Other permitted forms of a list: only the array, `null`, or a page without `count` and `next`. */
export const ALTERNATIVE_LIST_FORMATS = ['array', 'null', 'uncounted'] as const
type ListForm = (typeof ALTERNATIVE_LIST_FORMATS)[number]

/** What happens to a request: another response, a delayed or changed one, none, or an interrupted one. */
type Fault =
  | { kind: 'respond'; status: number; body: unknown; headers: Record<string, string>; afterMs?: number }
  | { kind: 'delay'; milliseconds: number }
  | { kind: 'reshape'; change(body: unknown): unknown }
  | { kind: 'silence' }
  | { kind: 'break'; isProcessed: boolean }

const MESSAGES: Record<number, string> = {
  401: 'Token is invalid or expired.',
  403: 'You do not have permission to perform this action.',
  429: 'Request was throttled.',
}

export class FaultInjector {
  /** How far the clock of the service is ahead of this computer's. It affects dates and tokens. */
  clockSkewMs = 0

  private readonly queue = new FaultQueue<string | undefined, Fault>()

  /** Responds with this status, after a delay if `afterMs` is set. */
  respondWith(
    status: number,
    { body, afterMs = 0, ...scope }: FaultScope & { body?: unknown; afterMs?: number } = {},
  ): () => void {
    const message = MESSAGES[status] ?? 'The local service was told to fail.'
    return this.addFault({ kind: 'respond', status, body: body ?? { message }, headers: {}, afterMs }, scope)
  }

  /** Responds with the 403 for an invalid sign-in. */
  rejectAuthentication(scope: FaultScope = {}): () => void {
    return this.respondWith(403, { body: { message: 'Your authentication is invalid.' }, ...scope })
  }

  throttle(retryAfterSeconds: number, scope: FaultScope = {}): () => void {
    const headers = { 'Retry-After': String(retryAfterSeconds) }
    return this.addFault({ kind: 'respond', status: 429, body: { message: MESSAGES[429] }, headers }, scope)
  }

  delay(milliseconds: number, scope: FaultScope = {}): () => void {
    return this.addFault({ kind: 'delay', milliseconds }, scope)
  }

  /** Sends lists in another form, or replaces the body of any successful response with what the function returns. */
  reshape<Route extends RouteName>(
    form: ListForm | ((body: ResponseBody<Route>) => unknown),
    scope: FaultScope<Route> = {},
  ): () => void {
    const change = typeof form === 'function' ? form : (body: unknown) => changeListForm(body, form)
    return this.addFault({ kind: 'reshape', change }, scope)
  }

  /** Sends no response. The request stays pending until the client aborts it. */
  silence(scope: FaultScope = {}): () => void {
    return this.addFault({ kind: 'silence' }, scope)
  }

  /** Closes the connection during the response, like a lost network. The request isn't processed. */
  interruptResponse(scope: FaultScope = {}): () => void {
    return this.addFault({ kind: 'break', isProcessed: false }, scope)
  }

  /**
   * Processes the request but closes the connection during the response. The client can't know that the change was
   * made.
   */
  loseResponse(scope: FaultScope = {}): () => void {
    return this.addFault({ kind: 'break', isProcessed: true }, scope)
  }

  clear(): void {
    this.queue.clear()
    this.clockSkewMs = 0
  }

  /** Returns the fault for a request to this route, and counts it. */
  consume(route: string | undefined): Fault | undefined {
    return this.queue.consume(route)
  }

  private addFault(fault: Fault, { route, times, skip }: FaultScope): () => void {
    return this.queue.add(fault, requestedRoute => !route || requestedRoute === route, times, skip)
  }
}

function changeListForm(body: unknown, form: ListForm): unknown {
  const page = Array.isArray(body) ? { results: body } : Object(body)
  if (!Array.isArray(page.results)) return body
  if (form === 'null') return null
  const { count: _count, next: _next, ...uncounted } = page
  return form === 'array' ? page.results : uncounted
}
