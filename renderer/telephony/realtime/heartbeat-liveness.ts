import { atom, useSetAtom } from 'jotai'
import { useEffect } from 'react'
import { RealtimeEventType } from '@/core/service/realtime-frames'
import { useWebSocket } from './use-web-socket'

const HEARTBEAT_SUBSCRIPTION_TOKEN = 'websocket-heartbeat-liveness'

/** Time of the service's last PING, in epoch milliseconds; null before the first. */
export const lastHeartbeatAtAtom = atom<number | null>(null)

/** Updates `lastHeartbeatAtAtom`. Only `GlobalEffects` uses it. */
export function useHeartbeatLiveness(): void {
  const { subscribe } = useWebSocket()
  const setLastHeartbeatAt = useSetAtom(lastHeartbeatAtAtom)
  useEffect(() => {
    subscribe(RealtimeEventType.Ping, {
      subscriptionToken: HEARTBEAT_SUBSCRIPTION_TOKEN,
      callback: () => setLastHeartbeatAt(Date.now()),
    })
  }, [subscribe, setLastHeartbeatAt])
}
