// Decides which errors are reported, and which share of operations is traced.
import { BaseUrl } from '../../platform/base-url'
import { deployment } from '../../platform/deployment'
import { getApiEnvironment } from '../../platform/environment'

export const TRACED_FLOW_OP = 'vantri.flow'

/** Errors that the app doesn't cause: those of networks, browser extensions and browsers. */
const CRASH_REPORT_IGNORE_RULES: ((text: string) => boolean)[] = [
  text => /^WebSocket closed \S+:\d+ \(code: 1006\)$/.test(text),
  text => text.startsWith('error loading dynamically imported module:'),
  text => text.includes('Importing a module script failed'),
  text => text.includes('ResizeObserver'),
  text => text.startsWith('Failed to fetch'),
  text => text.startsWith('Load failed'),
  text => text.includes('Blocked a frame with origin'),
  text => text.includes('The play() request was interrupted'),
  text => text.includes('Your authentication is invalid.'),
  text => text.includes('WKWebView API client did not respond to this postMessage'),
  text => text.includes("Can't find variable: EmptyRanges"),
  text => text === "Cannot read properties of undefined (reading 'showChatButton')",
  text => text.includes('Requested device not found'),
  text => text.includes('The specified log stream does not exist'),
]

const BOT_USER_AGENT =
  /HeadlessChrome|HeadlessFirefox|PhantomJS|Lighthouse|Googlebot|bingbot|YandexBot|DuckDuckBot|Baiduspider|Pingdom|UptimeRobot|StatusCake|Site24x7|monitoring-bot|\bcrawler\b|\bspider\b/i

/** Sample rates in production by operation. Other operations are not traced there. */
const TRACE_SAMPLE_RATES = new Map<unknown, number>([
  ['pageload', 0.01],
  ['navigation', 0.005],
  [TRACED_FLOW_OP, 0.1],
])

export function shouldIgnoreError(text: string): boolean {
  return CRASH_REPORT_IGNORE_RULES.some(isIgnored => isIgnored(text))
}

export function isBotUserAgent(text: string): boolean {
  return BOT_USER_AGENT.test(text)
}

export function traceSampler({ attributes }: { attributes?: Record<string, unknown> }): number {
  if (isBotUserAgent(navigator.userAgent)) return 0
  switch (getApiEnvironment()) {
    case 'staging':
      return 1
    case 'production':
      return TRACE_SAMPLE_RATES.get(attributes?.['sentry.op']) ?? 0
    default:
      return 0
  }
}

/** Returns the hosts that get trace headers. The staging gateway rejects requests with these headers. */
export function getTracePropagationTargets(): string[] {
  const gateway = BaseUrl.GATEWAY
  return gateway === deployment.hosts.staging.GATEWAY ? [] : [gateway]
}
