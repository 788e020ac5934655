import { atom, useSetAtom } from 'jotai'
import { useEffect } from 'react'
import { RealtimeEventType } from '@/core/service/realtime-frames'
import { useWebSocket } from './use-web-socket'

const HEARTBEAT_SUBSCRIPTION_TOKEN = 'websocket-heartbeat-liveness'

/** When the service last gave a sign of life, in epoch milliseconds; null before the first. */
export const lastHeartbeatAtAtom = atom<number | null>(null)

/** Keeps that time. The signed-in root uses it once. */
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
