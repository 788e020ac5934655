import { useCallback, useEffect, useState } from 'react'
import type { RealtimeCommand, RealtimeEventType } from '@/core/service/realtime-frames'
import { useUserSession } from '@/core/session/use-user-session'
import {
  addRealtimeSubscriptionOfOwner,
  type RealtimeSubscriptionOptions,
  removeRealtimeSubscriptionsOfOwner,
} from './subscriptions'
import { WebSocketService } from './web-socket-service'

/**
 * Realtime events for components. The connection to the current PBX is open while at least one component uses this
 * hook. A component's subscriptions end when it unmounts. If it subscribes again with the same type and token, the new
 * subscription replaces the former one.
 */
export function useWebSocket() {
  const pbxId = useUserSession(session => session.pbxId ?? 0)
  const pbxUuid = useUserSession(session => session.pbx?.uuid ?? '')
  const userId = useUserSession(session => session.sessionUser?.id)
  const [owner] = useState(() => ({}))

  useEffect(() => WebSocketService.current.hold(), [])
  useEffect(() => {
    WebSocketService.getInstance(pbxId, pbxUuid, userId === undefined ? undefined : Number(userId))
  }, [pbxId, pbxUuid, userId])
  useEffect(() => () => removeRealtimeSubscriptionsOfOwner(owner), [owner])

  const subscribe = useCallback(
    <Type extends RealtimeEventType>(eventType: Type, options: RealtimeSubscriptionOptions<Type>) =>
      addRealtimeSubscriptionOfOwner(owner, eventType, options),
    [owner],
  )
  const sendCommand = useCallback(
    (message: RealtimeCommand) => WebSocketService.current.sendMessage({ ...message }),
    [],
  )
  return { subscribe, sendCommand }
}
