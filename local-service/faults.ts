// What goes wrong when told to. Every verb tells what happens to the next request, or to `times` of them,
// or until the function that it returns is called; `route` narrows it to one route.
import { Instructions } from './instructions'
import type { ResponseBody, RouteName } from './route-table'

export interface FaultRange<Route extends RouteName = RouteName> {
  route?: Route
  /** Once, unless told otherwise; `Infinity` lasts until it is ended. */
  times?: number
  /** How many requests come through before. */
  spared?: number
}

/** Other forms of a list: without its page, `null`, and a page without `count` and `next`. */
export const LIST_FORMS = ['array', 'null', 'uncounted'] as const
type ListForm = (typeof LIST_FORMS)[number]

/** What happens to a request: an answer of its own, the usual one later or changed, none, or one that breaks off. */
type Fault =
  | { kind: 'answer'; status: number; body: unknown; headers: Record<string, string>; afterMs?: number }
  | { kind: 'delay'; milliseconds: number }
  | { kind: 'reshape'; change(body: unknown): unknown }
  | { kind: 'silence' }
  | { kind: 'break'; isProcessed: boolean }

const MESSAGES: Record<number, string> = {
  401: 'Token is invalid or expired.',
  403: 'You do not have permission to perform this action.',
  429: 'Request was throttled.',
}

export class Faults {
  /** How far the service's clock is ahead of this machine's; dates and tokens follow it. */
  clockSkewMs = 0

  private readonly instructions = new Instructions<string | undefined, Fault>()

  /** At once, unless told how late. */
  answer(
    status: number,
    { body, afterMs = 0, ...range }: FaultRange & { body?: unknown; afterMs?: number } = {},
  ): () => void {
    const message = MESSAGES[status] ?? 'The local service was told to fail.'
    return this.tell({ kind: 'answer', status, body: body ?? { message }, headers: {}, afterMs }, range)
  }

  /** The 403 that tells a client that its sign-in no longer counts. */
  refuseAuthentication(range: FaultRange = {}): () => void {
    return this.answer(403, { body: { message: 'Your authentication is invalid.' }, ...range })
  }

  throttle(retryAfterSeconds: number, range: FaultRange = {}): () => void {
    const headers = { 'Retry-After': String(retryAfterSeconds) }
    return this.tell({ kind: 'answer', status: 429, body: { message: MESSAGES[429] }, headers }, range)
  }

  delay(milliseconds: number, range: FaultRange = {}): () => void {
    return this.tell({ kind: 'delay', milliseconds }, range)
  }

  /** Sends lists in another form and every other body as usual, or sends what the function returns. */
  reshape<Route extends RouteName>(
    form: ListForm | ((body: ResponseBody<Route>) => unknown),
    range: FaultRange<Route> = {},
  ): () => void {
    const change = typeof form === 'function' ? form : (body: unknown) => changeListForm(body, form)
    return this.tell({ kind: 'reshape', change }, range)
  }

  /** No answer at all: the request stays open until its sender gives up. */
  silence(range: FaultRange = {}): () => void {
    return this.tell({ kind: 'silence' }, range)
  }

  /** The connection breaks in the middle of the answer, as when a network goes. */
  breakOff(range: FaultRange = {}): () => void {
    return this.tell({ kind: 'break', isProcessed: false }, range)
  }

  /** Processes the request, then breaks the connection: the caller can't know that the change has happened. */
  loseResponse(range: FaultRange = {}): () => void {
    return this.tell({ kind: 'break', isProcessed: true }, range)
  }

  clear(): void {
    this.instructions.clear()
    this.clockSkewMs = 0
  }

  /** What happens to a request for that route. */
  take(route: string | undefined): Fault | undefined {
    return this.instructions.take(route)
  }

  private tell(fault: Fault, { route, times, spared }: FaultRange): () => void {
    return this.instructions.tell(fault, asked => !route || asked === route, times, spared)
  }
}

function changeListForm(body: unknown, form: ListForm): unknown {
  const page = Array.isArray(body) ? { results: body } : Object(body)
  if (!Array.isArray(page.results)) return body
  if (form === 'null') return null
  const { count: _count, next: _next, ...uncounted } = page
  return form === 'array' ? page.results : uncounted
}
