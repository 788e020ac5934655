import { useCallback, useEffect, useState } from 'react'
import { Logger } from '../logging/logger'
import { EmitterService, type EventSubscription, type Unsubscribe } from './event-bus'

interface TokenSubscription {
  token: string
  componentSubscriptions: Set<TokenSubscription>
  unsubscribe: Unsubscribe
}

const logger = new Logger('useEmitterService')
const subscriptionsByToken = new Map<string, Set<TokenSubscription>>()

/**
 * Returns the event bus for components. A subscription ends when its component unmounts, or when a new subscription has
 * the same token. Set `singleSubscription` to false to allow several subscriptions per token.
 */
export function useEmitterService() {
  const [ownSubscriptions] = useState(() => new Set<TokenSubscription>())

  useEffect(() => () => ownSubscriptions.forEach(endSubscription), [ownSubscriptions])

  const subscribe = useCallback(
    <Payload>(subscription: EventSubscription<Payload>, token: string, singleSubscription = true): void => {
      if (!token) {
        logger.debug(`No subscription token provided - skipping ${subscription.eventType} subscription.`)
        return
      }
      if (singleSubscription) subscriptionsByToken.get(token)?.forEach(endSubscription)
      const tokenSubscription = {
        token,
        componentSubscriptions: ownSubscriptions,
        unsubscribe: EmitterService.subscribe(subscription),
      }
      subscriptionsByToken.set(token, (subscriptionsByToken.get(token) ?? new Set()).add(tokenSubscription))
      ownSubscriptions.add(tokenSubscription)
    },
    [ownSubscriptions],
  )

  return { subscribe, emit: EmitterService.emit, reset: EmitterService.reset }
}

function endSubscription(tokenSubscription: TokenSubscription): void {
  const sameToken = subscriptionsByToken.get(tokenSubscription.token)
  sameToken?.delete(tokenSubscription)
  if (sameToken?.size === 0) subscriptionsByToken.delete(tokenSubscription.token)
  tokenSubscription.componentSubscriptions.delete(tokenSubscription)
  tokenSubscription.unsubscribe()
}
