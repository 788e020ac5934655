// Limits the number of analytics events, for example if an error repeats. The number of dropped events is reported from
// time to time.

interface Cap {
  windowMs: number
  max: number
  reason: 'hourly_cap' | 'daily_cap'
  markerIntervalMs: number
}

interface DropCount {
  dropped: number
  reportedAt: number
}

export interface DroppedEventCount {
  event_name: string
  reason: Cap['reason'] | 'duplicate_payload'
  dropped_count: number
}

const HOURLY: Cap = { windowMs: 3_600_000, max: 1000, reason: 'hourly_cap', markerIntervalMs: 60_000 }
const DAILY: Cap = { windowMs: 86_400_000, max: 200, reason: 'daily_cap', markerIntervalMs: 3_600_000 }

/** Events of an unstable connection, which can repeat all day. */
const DAILY_CAPPED = new Set([
  'ws_unexpected_closure',
  'ws_reconnect',
  'ws_connect_failed',
  'ws_silent_socket',
  'ws_page_resumed',
  'ws_clock_skew',
  'ws_rotation_skipped',
])

const DUPLICATE_WINDOW_MS = 10_000
/** Duplicates that follow an accepted event faster than this have the same cause, and aren't counted. */
const DUPLICATE_COUNT_MIN_GAP_MS = 1000
const DUPLICATE_MARKER_INTERVAL_MS = 60_000
const DUPLICATE_KEYS_MAX = 500

export class AnalyticsEventLimiter {
  /** The time at which each event was last accepted, oldest first. */
  readonly #lastAccepted = new Map<string, number>()
  readonly #acceptedTimes = new Map<string, number[]>()
  readonly #drops = new Map<string, DropCount>()

  constructor(private readonly report: (dropped: DroppedEventCount) => void) {}

  accepts(name: string, fields: object | undefined): boolean {
    const now = Date.now()
    return !this.#isDuplicate(name, fields, now) && this.#isBelowCap(name, now)
  }

  #isDuplicate(name: string, fields: object | undefined, now: number): boolean {
    const key = getEventKey(name, fields)
    if (key === undefined) return false
    const age = now - (this.#lastAccepted.get(key) ?? Number.NEGATIVE_INFINITY)
    if (age < DUPLICATE_WINDOW_MS) {
      if (age >= DUPLICATE_COUNT_MIN_GAP_MS) {
        this.#countDrop(name, 'duplicate_payload', DUPLICATE_MARKER_INTERVAL_MS, now)
      }
      return true
    }
    this.#lastAccepted.delete(key)
    this.#lastAccepted.set(key, now)
    for (const [oldKey, acceptedAt] of this.#lastAccepted) {
      if (now - acceptedAt <= DUPLICATE_WINDOW_MS && this.#lastAccepted.size <= DUPLICATE_KEYS_MAX) break
      this.#lastAccepted.delete(oldKey)
    }
    return false
  }

  #isBelowCap(name: string, now: number): boolean {
    const cap = DAILY_CAPPED.has(name) ? DAILY : HOURLY
    const times = (this.#acceptedTimes.get(name) ?? []).filter(time => now - time < cap.windowMs)
    this.#acceptedTimes.set(name, times)
    if (times.length >= cap.max) {
      this.#countDrop(name, cap.reason, cap.markerIntervalMs, now)
      return false
    }
    times.push(now)
    return true
  }

  #countDrop(name: string, reason: DroppedEventCount['reason'], intervalMs: number, now: number): void {
    const key = `${name} ${reason}`
    const count = this.#drops.get(key) ?? { dropped: 0, reportedAt: Number.NEGATIVE_INFINITY }
    this.#drops.set(key, count)
    count.dropped++
    if (now - count.reportedAt < intervalMs) return
    this.report({ event_name: name, reason, dropped_count: count.dropped })
    count.dropped = 0
    count.reportedAt = now
  }
}

/**
 * Returns a key for finding duplicates, or undefined for events without fields or with fields that can't be serialized.
 */
function getEventKey(name: string, fields: object | undefined): string | undefined {
  if (!fields) return undefined
  try {
    return `${name}\0${JSON.stringify(fields)}`
  } catch {
    return undefined
  }
}
