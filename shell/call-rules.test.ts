import { expect, it } from 'vitest'
import type { PhoneCall } from '../bridge/calls'
import { hasLiveSoftphoneCall, hasPopupContent } from './call-rules'

const ringing: PhoneCall = {
  callUuid: 'a',
  status: 'RINGING',
  number: '204',
  name: null,
  startTime: null,
  isOnHold: false,
  isMuted: false,
  callSource: 'softphone',
  direction: 'inbound',
}

it.each<[string, Partial<PhoneCall>, boolean, boolean]>([
  ['an inbound call', {}, true, true],
  ['a call on hold', { status: 'CONNECTED', isOnHold: true }, true, true],
  ['a call that is ending', { status: 'ENDING_CALL' }, false, false],
  ['a call that has ended', { status: 'ENDED' }, false, false],
  ['an inbound call on a desk phone', { callSource: 'deskphone' }, false, true],
  ['an example call', { isExample: true }, false, true],
  ['an outbound call', { direction: 'outbound' }, true, false],
  ['a retrieved parked call', { direction: 'outbound', isUnparked: true }, true, true],
])('%s', (_what, changes, isLive, isShown) => {
  const calls = [{ ...ringing, ...changes }]
  expect([hasLiveSoftphoneCall(calls), hasPopupContent(calls, [])]).toEqual([isLive, isShown])
})
