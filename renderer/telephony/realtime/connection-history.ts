// Records the latest changes of the connection, to help find the cause of problems. The signed-in root mounts the hook
// that records them.
import { atom, useAtomValue, useSetAtom } from 'jotai'
import { useEffect, useRef } from 'react'
import { connectionStatusAtom, useOnlineStatus } from './connection-status'

export const WebSocketConnectionKind = {
  CONNECTED: 'ws-connected',
  RECONNECTING: 'ws-reconnecting',
  SUSPENDED: 'ws-suspended',
  DISCONNECTED: 'ws-disconnected',
} as const
type ConnectionEventKind =
  (typeof WebSocketConnectionKind)[keyof typeof WebSocketConnectionKind] | 'online' | 'offline'

export interface ConnectionEvent {
  /** Epoch milliseconds. */
  at: number
  kind: ConnectionEventKind
}

const CONNECTION_HISTORY_MAX = 25

/** The latest changes of the connection, the newest last. */
export const connectionHistoryAtom = atom<ConnectionEvent[]>([])

export function useWebSocketConnectionHistory(): void {
  const status = useAtomValue(connectionStatusAtom)
  // The first connection doesn't count as a change.
  useRecordedChanges(WebSocketConnectionKind[status === 'CONNECTING' ? 'CONNECTED' : status])
  useRecordedChanges(useOnlineStatus() ? 'online' : 'offline')
}

function useRecordedChanges(kind: ConnectionEventKind): void {
  const setHistory = useSetAtom(connectionHistoryAtom)
  const lastKind = useRef(kind)
  useEffect(() => {
    if (lastKind.current === kind) return
    lastKind.current = kind
    setHistory(history => [...history, { at: Date.now(), kind }].slice(-CONNECTION_HISTORY_MAX))
  }, [kind, setHistory])
}
