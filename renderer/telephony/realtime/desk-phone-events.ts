// Provides the events of the user's desk phones from the realtime connection.
import { RealtimeEventType } from '@/core/service/realtime-frames'
import type { DeskPhoneEventStream } from '../phone/desk-phone-events'
import { addRealtimeSubscriptionOfOwner, removeRealtimeSubscriptionsOfOwner } from './subscriptions'
import { WebSocketService } from './web-socket-service'

const { CallRinging, CallAnswered, CallHangup } = RealtimeEventType

export const realtimeDeskPhoneEventStream: DeskPhoneEventStream = {
  subscribe: onFrame => {
    const owner = {}
    for (const eventType of [CallRinging, CallAnswered, CallHangup]) {
      addRealtimeSubscriptionOfOwner(owner, eventType, {
        subscriptionToken: 'usePhone::deskphone',
        callback: onFrame,
      })
    }
    return () => removeRealtimeSubscriptionsOfOwner(owner)
  },
  watchRealtimeConnection: onChange => {
    const service = WebSocketService.current
    onChange(service.isConnected())
    return service.subscribeToConnection(onChange)
  },
  getConnectionAgeMs: () => WebSocketService.current.getConnectionAgeMs(),
}
