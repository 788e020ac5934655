// An event bus for communication between parts of the page that can't import each other.
import { Logger } from '../logging/logger'

/** The name of an event. Its type contains the type of the payload. */
export type TypedEventName<Payload> = string & { readonly payloadType?: (payload: Payload) => void }

export interface EventSubscription<Payload> {
  eventType: TypedEventName<Payload>
  callback: (payload: Payload) => void
}

interface GlobalSubscriber {
  callback: (eventType: string, payload: unknown) => void
}

export type Unsubscribe = () => void

type PayloadArgument<Payload> = [Payload] extends [undefined] ? [payload?: undefined] : [payload: Payload]

interface Subscription {
  deliver: (payload: unknown) => void
}

const logger = new Logger('EmitterService')

// The lists are immutable, so subscribing or unsubscribing doesn't affect an event that is being delivered.
let subscriptionsByType: ReadonlyMap<string, readonly Subscription[]> = new Map()
let globalSubscribers: readonly GlobalSubscriber[] = []

export const EmitterService = {
  subscribe<Payload>({ eventType, callback }: EventSubscription<Payload>): Unsubscribe {
    // The cast is safe because `emit` only accepts the payload type of the event.
    const subscription = { deliver: callback as Subscription['deliver'] }
    setSubscriptions(eventType, [...getSubscriptions(eventType), subscription])
    return () => {
      setSubscriptions(
        eventType,
        getSubscriptions(eventType).filter(entry => entry !== subscription),
      )
    }
  },

  subscribeAll(subscriber: GlobalSubscriber): Unsubscribe {
    globalSubscribers = [...globalSubscribers, subscriber]
    return () => {
      globalSubscribers = globalSubscribers.filter(entry => entry !== subscriber)
    }
  },

  /** Calls all subscribers synchronously. Errors in subscribers are logged and not thrown. */
  emit<Payload>(eventType: TypedEventName<Payload>, ...[payload]: PayloadArgument<Payload>): void {
    const subscriptions = getSubscriptions(eventType)
    const subscribers = globalSubscribers
    for (const subscription of subscriptions) callSafely('event', () => subscription.deliver(payload))
    for (const subscriber of subscribers) {
      callSafely('global event', () => subscriber.callback(eventType, payload))
    }
  },

  reset(): void {
    subscriptionsByType = new Map()
    globalSubscribers = []
  },
}

function getSubscriptions(eventType: string): readonly Subscription[] {
  return subscriptionsByType.get(eventType) ?? []
}

function setSubscriptions(eventType: string, subscriptions: readonly Subscription[]): void {
  subscriptionsByType = new Map(subscriptionsByType).set(eventType, subscriptions)
}

function callSafely(kind: string, deliver: () => void): void {
  try {
    deliver()
  } catch (error) {
    logger.error(`Emit Error in ${kind} callback: ${error}`, error)
  }
}
