// Crash reports and traces of a few important flows. The client loads when the page is idle. Earlier reports are
// queued.
import { deployment } from '../platform/deployment'
import { isProductionEnvironment } from '../platform/environment'
import { runWhenIdle } from '../platform/idle'
import { getAppKind, getAppVersion, getShellBridge, isDesktopApp } from '../platform/platform'
import { findReleaseChannel, isTelemetryDisabled } from '../platform/shell-requests'
import { redactUrlSecrets } from './private-data'

type Client = typeof import('./client/crash-client')

const MAX_QUEUE_LENGTH = 100

/** Identifies a page load in crash reports, analytics and logs. */
const sessionId = crypto.randomUUID()
let client: Client | undefined
/** Calls that are queued until the client has loaded. Undefined once it has loaded or is known to be disabled. */
let queuedCalls: ((client: Client) => void)[] | undefined = []

export function getSessionId(): string {
  return sessionId
}

interface CrashReportingOptions {
  /** Whether sessions with an error may be recorded. Defaults to true. */
  replay?: boolean
  tags?: Record<string, string>
}

/** Starts crash reporting. Called once when the page starts, without waiting for the result. */
export async function initCrashReporting({ replay = true, tags = {} }: CrashReportingOptions = {}) {
  const listeners = new AbortController()
  const { signal } = listeners
  window.addEventListener('error', ({ error }) => error && captureException(error), { signal })
  window.addEventListener('unhandledrejection', ({ reason }) => captureException(reason), { signal })
  try {
    await new Promise<void>(runWhenIdle)
    client = await loadClient(replay, tags)
    if (client) for (const callback of queuedCalls ?? []) callback(client)
  } catch (error) {
    console.warn('Crash reporting could not be started:', error)
  }
  queuedCalls = undefined
  listeners.abort()
}

async function loadClient(hasReplay: boolean, tags: Record<string, string>): Promise<Client | undefined> {
  const dsn = getCrashReportDsn()
  if (!dsn) return undefined
  const [version, channel, isDisabled, partner] = await Promise.all([
    getAppVersion(),
    findReleaseChannel(),
    isTelemetryDisabled(),
    getShellBridge()
      ?.getPartnerId()
      .catch(() => null),
  ])
  if (isDisabled) return undefined
  const crashClient = await import('./client/crash-client')
  const edition = partner && partner !== 'default' ? { partner } : {}
  const editionTags = isDesktopApp() ? { ...(channel && { channel }), ...edition } : { channel: 'web' }
  crashClient.startCrashReportClient({
    dsn,
    release: isDesktopApp() ? `desktop-app@${version}+prod` : `web-app@${version}`,
    environment: channel,
    // A recording contains the URL. Some URLs give access to data, so their pages are not recorded.
    hasReplay: hasReplay && redactUrlSecrets(location.href) === location.href,
    tags: { session_id: sessionId, ...tags, ...editionTags },
    app: { ...editionTags, version, platform: isDesktopApp() ? 'desktop-pages' : 'web' },
  })
  return crashClient
}

function getCrashReportDsn(): string {
  const { production, other } = deployment.crashReports[getAppKind()]
  return isProductionEnvironment() ? production : other
}

/** Calls `callback` now, or once the client has loaded. */
function withClient(callback: (client: Client) => void): void {
  if (client) callback(client)
  else if (queuedCalls && queuedCalls.length < MAX_QUEUE_LENGTH) queuedCalls.push(callback)
}

/** Adds the user, their selected line and their PBX to the following reports. */
export function setCrashReportIdentity(
  user: { id?: string | number },
  extension: { name: string } | undefined,
  pbx: { id: number; uuid: string; name: string },
): void {
  withClient(({ setUser, setContext }) => {
    if (user.id !== undefined && extension) setUser({ id: String(user.id), username: extension.name })
    setContext('pbx', { pbx_id: pbx.id, pbx_uuid: pbx.uuid, pbx_name: pbx.name })
  })
}

interface ExceptionDetails {
  level?: 'fatal' | 'error' | 'warning' | 'info'
  tags?: Record<string, string>
  extra?: Record<string, unknown>
  fingerprint?: string[]
}

export function captureException(error: unknown, details: ExceptionDetails = {}): void {
  withClient(client => client.captureException(error, details))
}

interface Breadcrumb {
  category: string
  message: string
  level?: 'info' | 'warning' | 'error'
  data?: Record<string, unknown>
}

/** Records an event that is sent with the next crash report. */
export function addBreadcrumb(breadcrumb: Breadcrumb): void {
  const timestamp = Date.now() / 1000
  withClient(client => client.addBreadcrumb({ timestamp, ...breadcrumb }))
}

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

/** Traces the callback as a flow and returns its result. The callback must set the outcome of the span. */
export function traceFlow<Result>(
  flow: TracedFlow,
  callback: (span: FlowSpan) => Result,
  attributes?: FlowAttributes,
): Result {
  return client ? client.traceFlow(flow, callback, attributes) : callback(UNTRACED)
}

/** Traces the callback as a step of the current flow. */
export function traceSpan<Result>(name: string, callback: () => Result): Result {
  return client ? client.startSpan({ name }, callback) : callback()
}

/** Starts the trace of a flow. The caller must end the span. */
export function startFlowSpan(flow: TracedFlow, attributes?: FlowAttributes): FlowSpan {
  return client?.startFlowSpan(flow, attributes) ?? UNTRACED
}

export function setSpanOutcome(span: FlowSpan, ok: boolean): void {
  span.setStatus(ok ? { code: 1 } : { code: 2, message: 'internal_error' })
}
