// Crash reports, and the few business flows that are traced. The reporting client is not connected yet:
// until it is, nothing leaves the page, and callers already say all that it will need.

/** One id for the life of the page; it ties crash reports, analytics and log lines together. */
const sessionId = crypto.randomUUID()

export function getSessionId(): string {
  return sessionId
}

interface CrashReportingOptions {
  /** Whether sessions with an error may be recorded; on unless refused. */
  replay?: boolean
  tags?: Record<string, string>
}

/** Once a page, at its start; the page does not wait for it. */
export async function initCrashReporting(_options: CrashReportingOptions = {}): Promise<void> {}

/** Whom the next reports are about: the user, the line that they act as, and their PBX. */
export function setCrashReportIdentity(
  _user: { id?: string | number },
  _extension: { name: string } | undefined,
  _pbx: { id: number; uuid: string; name: string },
): void {}

interface ExceptionDetails {
  level?: 'fatal' | 'error' | 'warning' | 'info'
  tags?: Record<string, string>
  extra?: Record<string, unknown>
  fingerprint?: string[]
}

export function captureException(_error: unknown, _details?: ExceptionDetails): void {}

interface Breadcrumb {
  category: string
  message: string
  level?: 'info' | 'warning' | 'error'
  data?: Record<string, unknown>
}

/** What happened before a crash: sent along with the next report. */
export function addBreadcrumb(_breadcrumb: Breadcrumb): void {}

export const TracedFlow = {
  Login: 'auth.login',
  TokenRefresh: 'auth.token_refresh',
  MessageSend: 'msg.send',
  ClickToDial: 'c2c.originate',
  WebphoneCallSetup: 'webphone.call_setup',
} as const
export type TracedFlow = (typeof TracedFlow)[keyof typeof TracedFlow]

type FlowAttributes = Record<string, string | number | boolean>

interface FlowSpan {
  setAttribute: (name: string, value: string | number | boolean) => void
  setStatus: (status: { code: 1 } | { code: 2; message: string }) => void
  end: () => void
}

const UNTRACED: FlowSpan = { setAttribute: () => {}, setStatus: () => {}, end: () => {} }

/** Runs the callback as one traced flow and returns its result; the callback tells the outcome of its span. */
export function traceFlow<Result>(
  _flow: TracedFlow,
  callback: (span: FlowSpan) => Result,
  _attributes?: FlowAttributes,
): Result {
  return callback(UNTRACED)
}

/** A traced flow that its caller ends. */
export function startFlowSpan(_flow: TracedFlow, _attributes?: FlowAttributes): FlowSpan {
  return UNTRACED
}

export function setSpanOutcome(span: FlowSpan, ok: boolean): void {
  span.setStatus(ok ? { code: 1 } : { code: 2, message: 'internal_error' })
}
