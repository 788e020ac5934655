// How the page is connected: the browser's own word, and behind it that of the realtime connection.
import { atom } from 'jotai'
import { useSyncExternalStore } from 'react'
import { type ConnectionStatus, WebSocketService } from './web-socket-service'

/** After it has come back, a network is given a moment to prove itself. */
const SETTLING_MS = 1000

/** Whether the browser takes itself to be online. */
export function useOnlineStatus(): boolean {
  return useSyncExternalStore(
    followOnlineStatus,
    () => navigator.onLine,
    () => true,
  )
}

/** The same for everybody who reads it; nobody has to keep it. */
export const connectionStatusAtom = atom<ConnectionStatus>('CONNECTING')
connectionStatusAtom.onMount = setStatus => {
  let settling: ReturnType<typeof setTimeout> | undefined
  const settle = () => {
    settling = undefined
    setStatus(readStatus())
  }
  const endings = [
    followOnlineStatus(() => {
      clearTimeout(settling)
      settling = navigator.onLine ? setTimeout(settle, SETTLING_MS) : undefined
      setStatus(navigator.onLine ? 'RECONNECTING' : 'DISCONNECTED')
    }),
    WebSocketService.current.subscribeToConnection(() => {
      if (!settling) setStatus(readStatus())
    }),
    () => clearTimeout(settling),
  ]
  setStatus(readStatus())
  return () => {
    for (const end of endings) end()
  }
}

function readStatus(): ConnectionStatus {
  return navigator.onLine ? WebSocketService.current.getStatus() : 'DISCONNECTED'
}

function followOnlineStatus(onChange: () => void): () => void {
  window.addEventListener('online', onChange)
  window.addEventListener('offline', onChange)
  return () => {
    window.removeEventListener('online', onChange)
    window.removeEventListener('offline', onChange)
  }
}
