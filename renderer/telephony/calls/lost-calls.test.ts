import { expect, it } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import { isOrphanedDeskphoneCall, isStuckCall } from './lost-calls'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const NOW = 100 * HOUR

function call(
  status: PhoneCall['status'],
  age: number | null,
  callSource: PhoneCall['callSource'] = 'deskphone',
) {
  const startTime = age === null ? null : new Date(NOW - age)
  const rest = { name: null, isOnHold: false, isMuted: false, direction: 'inbound' } as const
  return { callUuid: 'a', number: '1', status, startTime, callSource, ...rest }
}

const noGap = { lastDisconnectAt: undefined, isDisconnected: false, confirmedCalls: new Set<string>() }
const gap = (ago: number) => ({ ...noGap, lastDisconnectAt: NOW - ago })

it.each([
  ['rings for two minutes', call('RINGING', 2 * MINUTE), noGap, false],
  ['rings longer', call('RINGING', 2 * MINUTE + 1), noGap, true],
  ['rings longer on the softphone', call('RINGING', HOUR, 'softphone'), noGap, false],
  ['lasts eight hours', call('CONNECTED', 8 * HOUR), noGap, false],
  ['lasts longer', call('CONNECTED', 8 * HOUR + 1), noGap, true],
  ['had a gap a moment ago', call('CONNECTED', HOUR), gap(5 * MINUTE), false],
  ['had a gap a while ago', call('CONNECTED', HOUR), gap(5 * MINUTE + 1), true],
  [
    'had a gap that has not ended',
    call('CONNECTED', HOUR),
    { ...gap(HOUR / 2), isDisconnected: true },
    false,
  ],
  ['started after the gap', call('CONNECTED', HOUR), gap(2 * HOUR), false],
  ['has no start time', call('CONNECTED', null), gap(HOUR), false],
  ['is being ended', call('ENDING_CALL', 9 * HOUR), noGap, false],
])('a desk phone call that %s', (_what, deskPhoneCall, eventGap, isOrphaned) => {
  expect(isOrphanedDeskphoneCall(deskPhoneCall, NOW, eventGap)).toBe(isOrphaned)
})

it('keeps a call that the service has confirmed', () => {
  const eventGap = { ...gap(HOUR / 2), confirmedCalls: new Set(['a']) }
  expect(isOrphanedDeskphoneCall(call('CONNECTED', HOUR), NOW, eventGap)).toBe(false)
})

it('an unanswered call is stuck after two minutes, or if it has no start time', () => {
  expect(isStuckCall(call('RINGING', 2 * MINUTE), NOW)).toBe(false)
  expect(isStuckCall(call('CONNECTING', 2 * MINUTE + 1), NOW)).toBe(true)
  expect(isStuckCall(call('INITIAL', null), NOW)).toBe(true)
  expect(isStuckCall(call('CONNECTED', HOUR), NOW)).toBe(false)
})
