import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { RealtimeEventType, type RealtimeMessage } from '@/core/service/realtime-frames'
import { lastHeartbeatAtAtom, useHeartbeatLiveness } from './heartbeat-liveness'
import { useWebSocket } from './use-web-socket'
import { WebSocketService } from './web-socket-service'

const { ThreadUpdated, GroupUpdated } = RealtimeEventType

let sendMessage = (_message: RealtimeMessage) => {}
vi.spyOn(WebSocketService.current, 'subscribe').mockImplementation(listener => {
  sendMessage = message => act(() => listener(message))
  return () => {}
})

it('delivers an event to the latest component with its token that is still mounted', () => {
  const received: string[] = []
  const mount = (name: string) => {
    const { result, unmount } = renderHook(useWebSocket)
    result.current.subscribe(ThreadUpdated, {
      subscriptionToken: 'badge',
      callback: ({ payload }) => received.push(`${name} ${payload?.id}`),
    })
    return unmount
  }
  const unmountFirst = mount('first')
  const unmountSecond = mount('second')
  const unmountThird = mount('third')
  for (const [id, unmount] of [unmountFirst, unmountThird, unmountSecond].entries()) {
    sendMessage({ eventType: ThreadUpdated, payload: { id } })
    unmount()
  }
  sendMessage({ eventType: ThreadUpdated, payload: { id: 9 } })
  expect(received).toEqual(['third 0', 'third 1', 'second 2'])
})

it('distinguishes types and tokens, and applies a filter only to its own callback', () => {
  const received: string[] = []
  const { result } = renderHook(useWebSocket)
  const { subscribe } = result.current
  const record = (text: string) => () => received.push(text)
  subscribe(ThreadUpdated, { subscriptionToken: 'a', callback: record('thread a'), filter: () => false })
  subscribe(GroupUpdated, { subscriptionToken: 'a', callback: record('group a') })
  subscribe(ThreadUpdated, { subscriptionToken: 'b', callback: record('replaced') })
  subscribe(ThreadUpdated, { subscriptionToken: 'b', callback: record('thread b') })
  sendMessage({ eventType: ThreadUpdated })
  sendMessage({ eventType: GroupUpdated })
  expect(received).toEqual(['thread b', 'group a'])
})

it('stores the time of the last PING', () => {
  renderHook(useHeartbeatLiveness)
  expect(getDefaultStore().get(lastHeartbeatAtAtom)).toBeNull()
  vi.spyOn(Date, 'now').mockReturnValue(7)
  sendMessage({ eventType: RealtimeEventType.Ping })
  expect(getDefaultStore().get(lastHeartbeatAtAtom)).toBe(7)
})
