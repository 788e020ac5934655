import { expect, it } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import { listCallChoices } from './call-choices'

const record: PhoneCall = {
  callUuid: 'it',
  status: 'RINGING',
  number: '+12025550101',
  name: null,
  startTime: null,
  isOnHold: false,
  isMuted: false,
  callSource: 'softphone',
  direction: 'inbound',
}
const talking = { status: 'CONNECTED' } as const
const held = { ...talking, isOnHold: true }
const atDesk = { callSource: 'deskphone' } as const

it.each<[string, Partial<PhoneCall>, Partial<PhoneCall>[], string]>([
  ['the only call rings', {}, [], 'accept reject'],
  ['another rings, too', {}, [{}], 'accept reject'],
  ['the user talks', {}, [talking], 'endAndAccept reject holdAndAccept parkAndAccept'],
  ['the user talks, and another is held', {}, [talking, held], 'endAndAccept reject'],
  ['another is held', {}, [held], 'accept reject holdAndAccept parkAndAccept'],
  ['another is just being hung up', {}, [{ status: 'ENDING_CALL' }], ''],
  ['the user talks on the desk phone', {}, [{ ...talking, ...atDesk }], 'accept reject'],
  ['it is answered', talking, [{}], 'hold end'],
  ['it is held', held, [{}], 'resume end'],
  ['it is held while the user talks', held, [talking], 'switch end'],
  ['it is held while the user talks on the desk phone', held, [{ ...talking, ...atDesk }], 'resume end'],
  ['it is fetched from a parking lot', { direction: 'outbound', isUnparked: true }, [], 'end'],
  ['it is the desk phone’s', { ...talking, ...atDesk }, [], 'dismiss'],
])('offers what can be done while %s', (_what, call, others, choices) => {
  const it = { ...record, ...call }
  const calls = [it, ...others.map((other, index) => ({ ...record, callUuid: `${index}`, ...other }))]
  expect(listCallChoices(it, calls, true).join(' ')).toBe(choices)
})

it('offers no more than the end of a call while the phone is out of reach', () => {
  expect(listCallChoices(record, [record], false)).toEqual([])
  expect(listCallChoices({ ...record, ...held }, [], false)).toEqual(['end'])
})
