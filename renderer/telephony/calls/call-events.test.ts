import { afterEach, beforeEach, expect, it } from 'vitest'
import { CallStartEventType } from '@/core/events/call-start-events'
import { EmitterService } from '@/core/events/event-bus'
import { clearMockCalls, mockCalls } from '@/phone/mock-calls'
import type { PhoneCall } from '../../../bridge/calls'
import { watchCallsAndEmitStartEvents } from './call-events'
import { updateCall } from './call-list'

const events: string[] = []
let stop = () => {}

beforeEach(() => {
  EmitterService.subscribeAll({ callback: eventType => void events.push(eventType) })
  stop = watchCallsAndEmitStartEvents()
})
afterEach(() => {
  stop()
  clearMockCalls()
  EmitterService.reset()
})

const { CALL_STARTED, CONVERSATION_STARTED } = CallStartEventType

it.each<[string, Partial<PhoneCall>, Partial<PhoneCall>, string[]]>([
  ['accepted', { status: 'RINGING' }, { status: 'CONNECTED' }, [CALL_STARTED, CONVERSATION_STARTED]],
  ['resumed', { isOnHold: true }, { isOnHold: false }, [CALL_STARTED, CONVERSATION_STARTED]],
  ['renamed', { status: 'RINGING' }, { name: 'Maria' }, [CALL_STARTED]],
  [
    'placed and answered',
    { status: 'INITIAL', direction: 'outbound' },
    { status: 'CONNECTED' },
    [CALL_STARTED, CONVERSATION_STARTED],
  ],
])('announces once that a call is %s', (_what, call, change, expected) => {
  events.length = 0
  mockCalls({ a: call })
  updateCall('a', change)
  expect(events).toEqual(expected)
})
