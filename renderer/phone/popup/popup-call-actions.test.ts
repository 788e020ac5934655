/*
 * Checks which actions the popup offers for a call, and in which order, by running
 * getPopupCallActions on small made-up calls. Each table row overrides fields of one shared
 * record, adds the other calls of the list, and gives the expected actions as text. A separate
 * test covers the disconnected phone.
 */
import { expect, it } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import { getPopupCallActions } from './popup-call-actions'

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
/**
 * Hold is a flag beside the status, so a held call is still CONNECTED.
 */
const onHold = { ...talking, isOnHold: true }
const atDesk = { callSource: 'deskphone' } as const

it.each<[string, Partial<PhoneCall>, Partial<PhoneCall>[], string]>([
  ['the only call rings', {}, [], 'accept reject'],
  ['another call rings too', {}, [{}], 'accept reject'],
  ['the user is on another call', {}, [talking], 'endAndAccept reject holdAndAccept parkAndAccept'],
  ['the user is on another call, and a third one is held', {}, [talking, onHold], 'endAndAccept reject'],
  ['another call is held', {}, [onHold], 'accept reject holdAndAccept parkAndAccept'],
  ['another call is just ending', {}, [{ status: 'ENDING_CALL' }], ''],
  ['the user is on the desk phone', {}, [{ ...talking, ...atDesk }], 'accept reject'],
  ['it is answered', talking, [{}], 'hold end'],
  ['it is held', onHold, [{}], 'resume end'],
  ['it is held and the user is on another call', onHold, [talking], 'switch end'],
  ['it is held and the user is on the desk phone', onHold, [{ ...talking, ...atDesk }], 'resume end'],
  ['it is being retrieved from a parking lot', { direction: 'outbound', isUnparked: true }, [], 'end'],
  ['it is on the desk phone', { ...talking, ...atDesk }, [], 'dismiss'],
])('offers the right actions while %s', (_what, fields, others, actions) => {
  const call = { ...record, ...fields }
  // The tested call comes first. The others get their index as uuid, such as "0", so none of them
  // shares the uuid "it".
  const calls = [call, ...others.map((other, index) => ({ ...record, callUuid: `${index}`, ...other }))]
  // Joining the actions also checks their order, and no actions give an empty text.
  expect(getPopupCallActions(call, calls, true).join(' ')).toBe(actions)
})

it('offers only to end a call while the phone is disconnected', () => {
  expect(getPopupCallActions(record, [record], false)).toEqual([])
  // The table expects "resume end" for a held call. Without the phone, the filter drops "resume".
  expect(getPopupCallActions({ ...record, ...onHold }, [], false)).toEqual(['end'])
})
