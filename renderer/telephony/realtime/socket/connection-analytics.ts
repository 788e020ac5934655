// Tracks connections, failures and the duration of outages in analytics.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebSocketAnalyticsEvent } from '@/core/analytics/web-socket-events'

/** Shorter outages are not tracked if the first attempt to reconnect succeeds. */
const RECONNECT_REPORT_MIN_MS = 5000

interface Closure {
  code: number
  reason: string
  /** Details about the connection; missing if it never opened. */
  context: object | undefined
  /** The number of attempts to reconnect before this one. */
  attempts: number
}

export class RealtimeConnectionAnalytics {
  #hasTrackedConnect = false
  #outage: { startedAtMs: number; code: number } | undefined

  opened(startedAtMs: number, attempts: number): void {
    const now = Date.now()
    if (!this.#hasTrackedConnect) track(WebSocketAnalyticsEvent.Connected, { durationMs: now - startedAtMs })
    this.#hasTrackedConnect = true
    const outage = this.#outage
    this.#outage = undefined
    if (!outage) return
    const durationMs = now - outage.startedAtMs
    if (attempts <= 1 && durationMs < RECONNECT_REPORT_MIN_MS) return
    track(WebSocketAnalyticsEvent.Reconnect, { code: outage.code, attempts, durationMs })
  }

  /** Tracks a lost connection. Not called for one that was closed normally. */
  lost({ code, reason, context, attempts }: Closure): void {
    if (context && !this.#outage) {
      if (navigator.onLine) track(WebSocketAnalyticsEvent.UnexpectedClosure, { code, reason, ...context })
      this.#outage = { startedAtMs: Date.now(), code }
    } else if (!context && attempts === 0 && navigator.onLine) {
      track(WebSocketAnalyticsEvent.ConnectFailed, { code, reason })
    }
  }
}

function track(event: WebSocketAnalyticsEvent, fields: Record<string, unknown>): void {
  telemetry.track(AnalyticsNamespace.WEB_SOCKET, event, fields)
}
