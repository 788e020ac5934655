/*
 * Drives the network state and a mocked realtime connection through fake timers, and checks the
 * combined status, the recorded history and the alerts. The socket is controlled through the
 * listener that the code under test registers, while network changes arrive as window events. Time
 * starts at zero, so the recorded timestamps equal the milliseconds waited.
 */
import { act, renderHook } from '@testing-library/react'
import { useAtomValue } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { telemetry } from '@/core/analytics/tracker'
import {
  type ConnectionEvent,
  connectionHistoryAtom,
  useWebSocketConnectionHistory,
  WebSocketConnectionKind,
} from './connection-history'
import { connectionStatusAtom } from './connection-status'
import { useConnectivityAlert } from './use-connectivity-alert'
import { type RealtimeConnectionStatus, WebSocketService } from './web-socket-service'

/**
 * Assigned when the code under test subscribes, so it can be called only after a hook has been
 * rendered.
 */
let setSocketStatus: (status: RealtimeConnectionStatus) => void
const played: string[] = []

beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
  played.length = 0
  const getStatus = vi.spyOn(WebSocketService.current, 'getStatus').mockReturnValue('CONNECTING')
  vi.spyOn(WebSocketService.current, 'subscribeToConnection').mockImplementation(listener => {
    setSocketStatus = status => {
      // The listener is told only whether the socket is connected, so the detailed status must be
      // in place before it runs.
      getStatus.mockReturnValue(status)
      act(() => listener(status === 'CONNECTED'))
    }
    return () => {}
  })
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockImplementation(() => {})
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    // Keeps only what follows the last slash of the source, which leaves the file name.
    played.push(this.src.replace(/^.*\//, ''))
  })
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

function setOnline(isOnline: boolean): void {
  // Dispatching the event doesn't change `navigator.onLine`, so the property is mocked before
  // listeners can read it.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline)
  act(() => void window.dispatchEvent(new Event(isOnline ? 'online' : 'offline')))
}
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms))

it('combines the states of the network and the realtime connection, and records the latest changes', () => {
  const { result } = renderHook(() => {
    useWebSocketConnectionHistory()
    return [useAtomValue(connectionStatusAtom), useAtomValue(connectionHistoryAtom)] as const
  })
  expect(result.current).toEqual(['CONNECTING', []])
  setSocketStatus('CONNECTED')
  // The first connection leaves the history empty, because connecting is treated as connected
  // there.
  expect(result.current).toEqual(['CONNECTED', []])
  setSocketStatus('RECONNECTING')
  expect(result.current[0]).toBe('RECONNECTING')
  wait(5)
  setOnline(false)
  // Being offline outweighs the socket, which still reports that it is reconnecting.
  expect(result.current[0]).toBe('DISCONNECTED')
  setOnline(true)
  setSocketStatus('CONNECTED')
  // After the network returns, a connected socket isn't shown as such at once. The status follows
  // within the next 1000 ms, hence the last entry at 5 + 1000 = 1005.
  expect(result.current[0]).toBe('RECONNECTING')
  wait(1000)
  expect(result.current[0]).toBe('CONNECTED')
  const changes: ConnectionEvent[] = [
    { at: 0, kind: WebSocketConnectionKind.RECONNECTING },
    { at: 5, kind: WebSocketConnectionKind.DISCONNECTED },
    { at: 5, kind: 'offline' },
    { at: 5, kind: WebSocketConnectionKind.RECONNECTING },
    { at: 5, kind: 'online' },
    { at: 1005, kind: WebSocketConnectionKind.CONNECTED },
  ]
  expect(result.current[1]).toEqual(changes)
  // Fifteen rounds add 30 changes to the 6 above. Of these 36 the oldest 11 are dropped, so the
  // history now begins with the reconnection of the third round.
  for (let change = 0; change < 15; change++) {
    setSocketStatus('DISCONNECTED')
    setSocketStatus('CONNECTED')
  }
  expect(result.current[1]).toHaveLength(25)
  expect(result.current[1][0]).toEqual({ at: 1005, kind: 'ws-connected' })
})

it('tracks a network change once, and ignores a short interruption', () => {
  const track = vi.spyOn(telemetry, 'track')
  // Two users of the alert are mounted, and a network change must still be tracked once. Only the
  // second one plays sounds.
  renderHook(() => useConnectivityAlert({ playConnectionChangeSound: false }))
  const { result } = renderHook(() => useConnectivityAlert())
  setOnline(false)
  expect(result.current).toBe(false)
  wait(300)
  setOnline(true)
  // Being online for 100 ms and then offline for 100 ms is too short to report, whereas the 300 ms
  // before and after are long enough. One loss and one return remain.
  wait(100)
  setOnline(false)
  wait(100)
  setOnline(true)
  wait(300)
  expect(track.mock.calls).toEqual([
    ['wp', 'network_disconnected'],
    ['wp', 'network_connected'],
  ])
  expect(played).toEqual(['disconnected.wav', 'connected.wav'])
})
