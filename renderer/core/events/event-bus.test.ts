import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AuthEventType } from './auth-events'
import { EmitterService, type EventType } from './event-bus'

const READ: EventType<{ threadId: number }> = 'READ'
const heard: string[] = []

beforeEach(() => {
  heard.length = 0
})
afterEach(() => EmitterService.reset())

function follow(name: string) {
  return EmitterService.subscribe({
    eventType: READ,
    callback: ({ threadId }) => heard.push(`${name} ${threadId}`),
  })
}

it('delivers in the order of subscription, before emit returns, and to no other event', () => {
  follow('first')
  EmitterService.subscribeAll({ callback: (type, payload) => heard.push(`all ${type} ${payload}`) })
  follow('second')
  EmitterService.emit(READ, { threadId: 1 })
  EmitterService.emit(AuthEventType.USER_LOGGED_OUT)
  expect(heard).toEqual(['first 1', 'second 1', 'all READ [object Object]', 'all USER_LOGGED_OUT undefined'])
})

it('delivers an event only to the subscribers at the time when it was emitted', () => {
  const leave = EmitterService.subscribe({
    eventType: READ,
    callback: () => {
      leave()
      follow('late')
    },
  })
  follow('next')
  EmitterService.emit(READ, { threadId: 1 })
  EmitterService.emit(READ, { threadId: 2 })
  expect(heard).toEqual(['next 1', 'next 2', 'late 2'])
})

it('continues if a subscriber throws', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const fail = () => {
    throw new Error('broken')
  }
  EmitterService.subscribe({ eventType: READ, callback: fail })
  EmitterService.subscribeAll({ callback: fail })
  follow('next')
  EmitterService.emit(READ, { threadId: 1 })
  expect(heard).toEqual(['next 1'])
  expect(log.mock.calls.map(String)).toEqual([
    expect.stringContaining('Emit Error in event callback: Error: broken'),
    expect.stringContaining('Emit Error in global event callback: Error: broken'),
  ])
})

it('removes only one subscription, even if others have the same callback', () => {
  const callback = vi.fn()
  const leave = EmitterService.subscribe({ eventType: READ, callback })
  EmitterService.subscribe({ eventType: READ, callback })
  leave()
  leave()
  EmitterService.emit(READ, { threadId: 1 })
  expect(callback).toHaveBeenCalledOnce()
})

it('removes all subscriptions on reset, and ignores old unsubscribe functions', () => {
  const leave = follow('old')
  EmitterService.reset()
  follow('new')
  leave()
  EmitterService.emit(READ, { threadId: 1 })
  expect(heard).toEqual(['new 1'])
})
