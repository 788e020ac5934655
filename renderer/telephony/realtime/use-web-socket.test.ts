import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { RealtimeEventType, type RealtimeMessage } from '@/core/service/realtime-frames'
import { lastHeartbeatAtAtom, useHeartbeatLiveness } from './heartbeat-liveness'
import { useWebSocket } from './use-web-socket'
import { WebSocketService } from './web-socket-service'

const { ThreadUpdated, GroupUpdated } = RealtimeEventType

let tell = (_message: RealtimeMessage) => {}
vi.spyOn(WebSocketService.current, 'subscribe').mockImplementation(listener => {
  tell = message => act(() => listener(message))
  return () => {}
})

it('delivers an event to the latest component with its token that is still mounted', () => {
  const heard: string[] = []
  const mount = (name: string) => {
    const { result, unmount } = renderHook(useWebSocket)
    result.current.subscribe(ThreadUpdated, {
      subscriptionToken: 'badge',
      callback: ({ payload }) => heard.push(`${name} ${payload?.id}`),
    })
    return unmount
  }
  const unmountFirst = mount('first')
  const unmountSecond = mount('second')
  const unmountThird = mount('third')
  for (const [id, unmount] of [unmountFirst, unmountThird, unmountSecond].entries()) {
    tell({ eventType: ThreadUpdated, payload: { id } })
    unmount()
  }
  tell({ eventType: ThreadUpdated, payload: { id: 9 } })
  expect(heard).toEqual(['third 0', 'third 1', 'second 2'])
})

it('distinguishes types and tokens, and applies a filter only to its own callback', () => {
  const heard: string[] = []
  const { result } = renderHook(useWebSocket)
  const { subscribe } = result.current
  const hear = (text: string) => () => heard.push(text)
  subscribe(ThreadUpdated, { subscriptionToken: 'a', callback: hear('thread a'), filter: () => false })
  subscribe(GroupUpdated, { subscriptionToken: 'a', callback: hear('group a') })
  subscribe(ThreadUpdated, { subscriptionToken: 'b', callback: hear('replaced') })
  subscribe(ThreadUpdated, { subscriptionToken: 'b', callback: hear('thread b') })
  tell({ eventType: ThreadUpdated })
  tell({ eventType: GroupUpdated })
  expect(heard).toEqual(['thread b', 'group a'])
})

it('stores the time of the last PING', () => {
  renderHook(useHeartbeatLiveness)
  expect(getDefaultStore().get(lastHeartbeatAtAtom)).toBeNull()
  vi.spyOn(Date, 'now').mockReturnValue(7)
  tell({ eventType: RealtimeEventType.Ping })
  expect(getDefaultStore().get(lastHeartbeatAtAtom)).toBe(7)
})
