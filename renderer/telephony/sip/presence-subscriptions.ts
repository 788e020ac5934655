import { type Notification, Subscriber, SubscriptionState, type URI, type UserAgent } from 'sip.js'
import type { Logger } from '@/core/logging/logger'
import { PresenceState, parseDialogPresence } from './presence'

/** Subscribes to the presence of parking lots and extensions on the PBX. */
export class PresenceSubscriptions {
  readonly #subscribers = new Map<string, Subscriber>()

  constructor(
    private readonly userAgent: UserAgent,
    private readonly resolve: (target: string) => URI,
    private readonly logger: Logger,
    private readonly onChange: (target: string, presence: PresenceState) => void,
  ) {}

  /** Subscribes to a target, or renews its subscription. */
  watch(target: string): void {
    const existing = this.#subscribers.get(target)
    if (existing) void existing.subscribe()
    else this.#subscribe(target)
    this.logger.debug(`SIP SUBSCRIBE: ${existing ? 'Resubscribed' : 'Subscribed'} to ${target}`)
  }

  stop(): void {
    for (const subscriber of this.#subscribers.values()) void subscriber.unsubscribe()
  }

  #subscribe(target: string): void {
    const subscriber = new Subscriber(this.userAgent, this.resolve(target), 'dialog')
    subscriber.delegate = {
      onNotify: (notification: Notification) => {
        void notification.accept()
        this.onChange(target, parseDialogPresence(notification.request.body))
      },
    }
    subscriber.stateChange.addListener(state => {
      if (state !== SubscriptionState.Terminated) return
      // A terminated subscription can't be renewed, so the next one must be new.
      this.#subscribers.delete(target)
      this.onChange(target, PresenceState.Unknown)
    })
    this.#subscribers.set(target, subscriber)
    void subscriber.subscribe()
  }
}
