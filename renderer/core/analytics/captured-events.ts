// Passes all events to the analytics client. The client loads late, so the first events are queued.
import { AnalyticsEventLimiter, type DroppedEventCount } from './client/event-limiter'

export type AnalyticsFields = Record<string, unknown>
type Capture = (name: string, fields?: AnalyticsFields) => void

const MAX_QUEUE_LENGTH = 20

let queue: { name: string; fields: AnalyticsFields | undefined }[] = []
let capture: Capture | undefined
const limiter = new AnalyticsEventLimiter((dropped: DroppedEventCount) =>
  capture?.('shared_analytics_rate_limited', { ...dropped }),
)

/** Sends an event. `name` includes the namespace. Never throws. */
export function captureAnalyticsEvent(name: string, fields?: AnalyticsFields): void {
  if (!capture) {
    if (queue.length < MAX_QUEUE_LENGTH) queue.push({ name, fields })
    return
  }
  try {
    if (limiter.accepts(name, fields)) capture(name, fields)
  } catch {
    // An error in analytics must not interrupt the user's work.
  }
}

export function setAnalyticsEventHandler(handler: Capture | undefined): void {
  capture = handler
}

/** Sends the queued events. */
export function sendQueuedAnalyticsEvents(): void {
  const queuedEvents = queue
  queue = []
  for (const { name, fields } of queuedEvents) capture?.(name, fields)
}
