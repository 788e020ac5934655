// The one way of an event to the analytics client. The client arrives late: the first events wait for it.
import { type DroppedEvents, EventLimiter } from './client/event-limiter'

export type AnalyticsFields = Record<string, unknown>
type Capture = (name: string, fields?: AnalyticsFields) => void

const LONGEST_QUEUE = 20

let queue: { name: string; fields: AnalyticsFields | undefined }[] = []
let capture: Capture | undefined
const limiter = new EventLimiter((dropped: DroppedEvents) =>
  capture?.('shared_analytics_rate_limited', { ...dropped }),
)

/** Takes the full name of the event. Never throws. */
export function captureAnalyticsEvent(name: string, fields?: AnalyticsFields): void {
  if (!capture) {
    if (queue.length < LONGEST_QUEUE) queue.push({ name, fields })
    return
  }
  try {
    if (limiter.accepts(name, fields)) capture(name, fields)
  } catch {
    // Nobody's work may fail because it could not be counted.
  }
}

export function setEventCapture(next: Capture | undefined): void {
  capture = next
}

/** Sends what waited for the client. */
export function sendWaitingEvents(): void {
  const waiting = queue
  queue = []
  for (const { name, fields } of waiting) capture?.(name, fields)
}
