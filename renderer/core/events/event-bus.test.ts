import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AuthEventType } from './auth-events'
import { EmitterService, type TypedEventName } from './event-bus'

const READ: TypedEventName<{ threadId: number }> = 'READ'
const received: string[] = []

beforeEach(() => {
  received.length = 0
})
afterEach(() => EmitterService.reset())

function subscribe(name: string) {
  return EmitterService.subscribe({
    eventType: READ,
    callback: ({ threadId }) => received.push(`${name} ${threadId}`),
  })
}

it('delivers in the order of subscription, before emit returns, and to no other event', () => {
  subscribe('first')
  EmitterService.subscribeAll({ callback: (type, payload) => received.push(`all ${type} ${payload}`) })
  subscribe('second')
  EmitterService.emit(READ, { threadId: 1 })
  EmitterService.emit(AuthEventType.USER_LOGGED_OUT)
  expect(received).toEqual([
    'first 1',
    'second 1',
    'all READ [object Object]',
    'all USER_LOGGED_OUT undefined',
  ])
})

it('delivers an event only to the subscribers at the time when it was emitted', () => {
  const unsubscribe = EmitterService.subscribe({
    eventType: READ,
    callback: () => {
      unsubscribe()
      subscribe('late')
    },
  })
  subscribe('next')
  EmitterService.emit(READ, { threadId: 1 })
  EmitterService.emit(READ, { threadId: 2 })
  expect(received).toEqual(['next 1', 'next 2', 'late 2'])
})

it('continues if a subscriber throws', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const fail = () => {
    throw new Error('broken')
  }
  EmitterService.subscribe({ eventType: READ, callback: fail })
  EmitterService.subscribeAll({ callback: fail })
  subscribe('next')
  EmitterService.emit(READ, { threadId: 1 })
  expect(received).toEqual(['next 1'])
  expect(log.mock.calls.map(String)).toEqual([
    expect.stringContaining('Emit Error in event callback: Error: broken'),
    expect.stringContaining('Emit Error in global event callback: Error: broken'),
  ])
})

it('removes only one subscription, even if others have the same callback', () => {
  const callback = vi.fn()
  const unsubscribe = EmitterService.subscribe({ eventType: READ, callback })
  EmitterService.subscribe({ eventType: READ, callback })
  unsubscribe()
  unsubscribe()
  EmitterService.emit(READ, { threadId: 1 })
  expect(callback).toHaveBeenCalledOnce()
})

it('removes all subscriptions on reset, and ignores old unsubscribe functions', () => {
  const unsubscribe = subscribe('old')
  EmitterService.reset()
  subscribe('new')
  unsubscribe()
  EmitterService.emit(READ, { threadId: 1 })
  expect(received).toEqual(['new 1'])
})
