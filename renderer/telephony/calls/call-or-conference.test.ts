import { afterEach, expect, it } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import { addToConference, endConference, getCalls, removeCall, setCurrentCall, upsertCall } from './call-list'
import { getCurrentCallOrConference } from './call-or-conference'

afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  endConference()
})

const onHold = { isOnHold: true }
const ended = { status: 'ENDING_CALL' } as const

it.each<[string, Record<string, Partial<PhoneCall>>, string | null, string[]]>([
  ['the active call, even if others are connected', { a: {}, b: {}, c: {} }, 'c', ['c']],
  ['all calls of the conference', { a: {}, b: {} }, 'b', ['a', 'b']],
  ['a third call while the conference is on hold', { a: onHold, b: onHold, c: {} }, 'c', ['c']],
  ['the remaining call of the conference', { a: {}, b: ended }, 'b', ['a']],
  ['no call while all are on hold', { a: onHold, b: onHold }, null, []],
  ['no call that is ending', { c: ended }, 'c', []],
])('contains %s', (_whom, calls, activeCallUuid, expected) => {
  for (const [callUuid, fields] of Object.entries(calls)) {
    const call = { callUuid, status: 'CONNECTED', number: '5550101', name: null, startTime: null } as const
    const more = { isOnHold: false, isMuted: false, callSource: 'softphone', direction: 'inbound' } as const
    upsertCall({ ...call, ...more, ...fields })
  }
  addToConference(['a', 'b'])
  setCurrentCall(activeCallUuid)
  const conversation = getCurrentCallOrConference()
  expect(conversation?.calls.map(({ callUuid }) => callUuid) ?? []).toEqual(expected)
  expect(conversation?.isConference ?? false).toBe(expected.length > 1)
})
