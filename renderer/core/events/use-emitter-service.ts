import { useCallback, useEffect, useState } from 'react'
import { Logger } from '../logging/logger'
import { EmitterService, type EventSubscription, type Unsubscribe } from './event-bus'

interface Held {
  token: string
  owner: Set<Held>
  unsubscribe: Unsubscribe
}

const logger = new Logger('useEmitterService')
const heldByToken = new Map<string, Set<Held>>()

/**
 * Returns the event bus for components. A subscription ends when its component unmounts, or when another one uses the
 * same token. Set `singleSubscription` to false to allow several subscriptions per token.
 */
export function useEmitterService() {
  const [owned] = useState(() => new Set<Held>())

  useEffect(() => () => owned.forEach(release), [owned])

  const subscribe = useCallback(
    <Payload>(subscription: EventSubscription<Payload>, token: string, singleSubscription = true): void => {
      if (!token) {
        logger.debug(`No subscription token provided - skipping ${subscription.eventType} subscription.`)
        return
      }
      if (singleSubscription) heldByToken.get(token)?.forEach(release)
      const held = { token, owner: owned, unsubscribe: EmitterService.subscribe(subscription) }
      heldByToken.set(token, (heldByToken.get(token) ?? new Set()).add(held))
      owned.add(held)
    },
    [owned],
  )

  return { subscribe, emit: EmitterService.emit, reset: EmitterService.reset }
}

function release(held: Held): void {
  const sameToken = heldByToken.get(held.token)
  sameToken?.delete(held)
  if (sameToken?.size === 0) heldByToken.delete(held.token)
  held.owner.delete(held)
  held.unsubscribe()
}
