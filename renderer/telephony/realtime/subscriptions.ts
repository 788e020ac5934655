// The subscriptions to realtime events. A token identifies one purpose. If several components subscribe with the same
// token, only the latest one that is still mounted receives the event.
import type { RealtimeEventType, RealtimeMessage } from '@/core/service/realtime-frames'
import { WebSocketService } from './web-socket-service'

export interface RealtimeSubscriptionOptions<Type extends RealtimeEventType> {
  subscriptionToken: string
  callback: (message: RealtimeMessage<Type>) => void
  /** The callback only receives messages that pass this filter. */
  filter?: (message: RealtimeMessage<Type>) => boolean
}

interface Subscription {
  owner: object
  deliver: (message: RealtimeMessage) => void
}

/** Subscriptions by event type and token, the latest last. */
const subscriptions = new Map<string, Map<string, Subscription[]>>()
let isSubscribed = false

/**
 * Adds a subscription until `removeRealtimeSubscriptionsOfOwner` is called. It replaces the owner's former subscription with
 * the same type and token.
 */
export function addRealtimeSubscriptionOfOwner<Type extends RealtimeEventType>(
  owner: object,
  eventType: Type,
  { subscriptionToken, callback, filter }: RealtimeSubscriptionOptions<Type>,
): void {
  if (!isSubscribed) WebSocketService.current.subscribe(deliverFrame)
  isSubscribed = true
  const byToken = subscriptions.get(eventType) ?? new Map<string, Subscription[]>()
  subscriptions.set(eventType, byToken)
  const others = byToken.get(subscriptionToken)?.filter(entry => entry.owner !== owner) ?? []
  const deliver = (message: RealtimeMessage) => {
    if (isOfType(message, eventType) && (filter?.(message) ?? true)) callback(message)
  }
  byToken.set(subscriptionToken, [...others, { owner, deliver }])
}

/** Removes all subscriptions of this owner. */
export function removeRealtimeSubscriptionsOfOwner(owner: object): void {
  for (const byToken of subscriptions.values()) {
    for (const [token, entries] of byToken) {
      const others = entries.filter(entry => entry.owner !== owner)
      if (others.length > 0) byToken.set(token, others)
      else byToken.delete(token)
    }
  }
}

function deliverFrame(message: RealtimeMessage): void {
  const byToken = subscriptions.get(message.eventType)
  for (const entries of [...(byToken?.values() ?? [])]) entries.at(-1)?.deliver(message)
}

function isOfType<Type extends RealtimeEventType>(
  message: RealtimeMessage,
  eventType: Type,
): message is RealtimeMessage<Type> {
  return message.eventType === eventType
}
