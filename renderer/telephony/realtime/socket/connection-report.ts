// Tells analytics how the connection fares, and how long each outage was.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebSocketAnalyticsEvent } from '@/core/analytics/web-socket-events'

/** Shorter outages, mended at the first attempt, are no news. */
const RECONNECT_REPORT_MIN_MS = 5000

interface Closure {
  code: number
  reason: string
  /** How the connection lived; nothing if it never opened. */
  context: object | undefined
  /** Attempts to come back that were made before it. */
  attempts: number
}

export class ConnectionReport {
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

  /** Not called for a connection that ended as it should. */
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
