import { expect, it } from 'vitest'
import type { PhoneCall } from '../bridge/calls'
import { hasLiveSoftphoneCall, needsPopup } from './call-rules'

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
  ['somebody calls', {}, true, true],
  ['a call on hold', { status: 'CONNECTED', isOnHold: true }, true, true],
  ['one that ends', { status: 'ENDING_CALL' }, false, false],
  ['one that has ended', { status: 'ENDED' }, false, false],
  ['a desk phone rings', { callSource: 'deskphone' }, false, true],
  ['an example', { isExample: true }, false, true],
  ['one calls somebody', { direction: 'outbound' }, true, false],
  ['a parked call comes back', { direction: 'outbound', isUnparked: true }, true, true],
])('%s', (_what, changes, isLive, isShown) => {
  const calls = [{ ...ringing, ...changes }]
  expect([hasLiveSoftphoneCall(calls), needsPopup(calls, [])]).toEqual([isLive, isShown])
})
