// The connection status of the page. It combines the browser's online status and the state of the realtime connection.
import { atom } from 'jotai'
import { useSyncExternalStore } from 'react'
import { type RealtimeConnectionStatus, WebSocketService } from './web-socket-service'

/** How long a restored network must be stable before the page counts as connected. */
const STABLE_NETWORK_DELAY_MS = 1000

/** Returns whether the browser is online. */
export function useOnlineStatus(): boolean {
  return useSyncExternalStore(
    watchOnlineStatus,
    () => navigator.onLine,
    () => true,
  )
}

/** The connection status. It is only updated while it has subscribers. */
export const connectionStatusAtom = atom<RealtimeConnectionStatus>('CONNECTING')
connectionStatusAtom.onMount = setStatus => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const finishWaiting = () => {
    timer = undefined
    setStatus(readStatus())
  }
  const unsubscribers = [
    watchOnlineStatus(() => {
      clearTimeout(timer)
      timer = navigator.onLine ? setTimeout(finishWaiting, STABLE_NETWORK_DELAY_MS) : undefined
      setStatus(navigator.onLine ? 'RECONNECTING' : 'DISCONNECTED')
    }),
    WebSocketService.current.subscribeToConnection(() => {
      if (!timer) setStatus(readStatus())
    }),
    () => clearTimeout(timer),
  ]
  setStatus(readStatus())
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe()
  }
}

function readStatus(): RealtimeConnectionStatus {
  return navigator.onLine ? WebSocketService.current.getStatus() : 'DISCONNECTED'
}

function watchOnlineStatus(onChange: () => void): () => void {
  window.addEventListener('online', onChange)
  window.addEventListener('offline', onChange)
  return () => {
    window.removeEventListener('online', onChange)
    window.removeEventListener('offline', onChange)
  }
}
