// Checks whether an open socket still works. The service sends a PING after the connection opens. If none arrives, this
// sends a message, because a dead connection is only noticed when something is sent.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebSocketAnalyticsEvent } from '@/core/analytics/web-socket-events'
import type { Logger } from '@/core/logging/logger'
import { RealtimeCommandType } from '@/core/service/realtime-frames'
import type { OffThreadTimer, TimerHandle } from '../timers/off-thread-timer'
import { countTabLocks, type PageLifecycleRecorder } from './page-lifecycle-recorder'

const SILENT_SOCKET_MS = 45_000
const STALL_PROBE_DELAYS_MS = [35_000, 50_000]

interface HeartbeatContext {
  socket: WebSocket
  page: PageLifecycleRecorder
  timers: OffThreadTimer
  getLogger: () => Logger
}

export class HeartbeatMonitor {
  /** `undefined` until the socket opens. */
  openedAtMs: number | undefined
  #framesReceived = 0
  #pingsReceived = 0
  #probesSent = 0
  #freezes = 0
  #tabs: number | undefined
  #hiddenAtOpenMs = 0
  #offThreadTimers: TimerHandle[] = []
  /** Measures how late the timers of this page run. */
  #pageTimer: ReturnType<typeof setTimeout> | undefined
  #pageTimerLateMs: number | undefined

  constructor(private readonly context: HeartbeatContext) {}

  start(): void {
    const { page, timers } = this.context
    const openedAtMs = Date.now()
    this.openedAtMs = openedAtMs
    this.#hiddenAtOpenMs = page.hiddenTotalMs()
    this.#offThreadTimers = [
      timers.set(() => this.#onSocketSilent(), SILENT_SOCKET_MS),
      ...STALL_PROBE_DELAYS_MS.map(delayMs => timers.set(() => this.#sendStallProbe(), delayMs)),
    ]
    this.#pageTimer = setTimeout(() => {
      this.#pageTimerLateMs = Date.now() - openedAtMs - SILENT_SOCKET_MS
    }, SILENT_SOCKET_MS)
    void countTabLocks().then(tabs => {
      this.#tabs = tabs
    })
  }

  countFrame(): void {
    this.#framesReceived++
  }

  countFreeze(): void {
    this.#freezes++
  }

  onPing(): void {
    this.#pingsReceived++
    this.#clearOffThreadTimers()
  }

  stop(): void {
    this.#clearOffThreadTimers()
    clearTimeout(this.#pageTimer)
  }

  /** Returns details that may explain why the connection was lost. */
  closureContext() {
    const { page } = this.context
    return {
      lifeMs: this.#ageMs(),
      framesReceived: this.#framesReceived,
      pingsReceived: this.#pingsReceived,
      probesSent: this.#probesSent,
      pageTimerLateMs: this.#pageTimerLateMs,
      visibility: document.visibilityState,
      hiddenMs: page.hiddenTotalMs() - this.#hiddenAtOpenMs,
      wasDiscarded: document.wasDiscarded === true,
      tabs: this.#tabs,
      freezes: this.#freezes,
      ...page.getPlatformHints(),
    }
  }

  #ageMs(): number | undefined {
    return this.openedAtMs === undefined ? undefined : Date.now() - this.openedAtMs
  }

  #clearOffThreadTimers(): void {
    for (const timer of this.#offThreadTimers) this.context.timers.clear(timer)
    this.#offThreadTimers = []
  }

  #sendStallProbe(): void {
    const { socket, getLogger } = this.context
    if (socket.readyState !== WebSocket.OPEN) return
    socket.send(
      JSON.stringify({ eventType: RealtimeCommandType.Pong, eventTimestamp: new Date().toISOString() }),
    )
    this.#probesSent++
    getLogger().info('Stall probe sent on a socket with no server PING', {
      afterMs: this.#ageMs(),
      probesSent: this.#probesSent,
    })
  }

  #onSocketSilent(): void {
    const { socket, getLogger } = this.context
    if (socket.readyState !== WebSocket.OPEN) return
    const details = { afterMs: this.#ageMs(), framesReceived: this.#framesReceived }
    getLogger().warn('Websocket open but no server PING received', details)
    telemetry.track(AnalyticsNamespace.WEB_SOCKET, WebSocketAnalyticsEvent.SilentSocket, details)
  }
}
