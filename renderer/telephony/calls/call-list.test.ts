import { getDefaultStore } from 'jotai'
import { afterEach, expect, it } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import { watchSoftphoneCalls } from './call-events'
import {
  addToConference,
  callListAtom,
  conferenceAtom,
  endConference,
  getCalls,
  getCurrentCall,
  getPendingInvitation,
  removeCall,
  selectNextInvitationAfter,
  setCurrentCall,
  setPendingInvitationUuid,
  upsertCall,
} from './call-list'

const store = getDefaultStore()

afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
})

/** Start time of the next call, in seconds. */
let clock = 0

function list(callUuid: string, fields: Partial<PhoneCall> = {}): void {
  upsertCall({
    callUuid,
    status: 'CONNECTED',
    number: '5550101',
    name: null,
    startTime: new Date(1000 * clock++),
    isOnHold: false,
    isMuted: false,
    callSource: 'softphone',
    direction: 'inbound',
    ...fields,
  })
}

it('keeps the position of a call that changes', () => {
  list('a')
  list('b')
  list('a', { isOnHold: true })
  expect([...getCalls().keys()]).toEqual(['a', 'b'])
  removeCall('a')
  list('a')
  expect([...getCalls().keys()]).toEqual(['b', 'a'])
})

const onHold = { isOnHold: true }
const ringing = { status: 'RINGING' } as const
const deskPhone = { callSource: 'deskphone' } as const

it.each([
  ['the call on hold, because its caller waits', { b: onHold }, 'b'],
  ['a connected call rather than one on hold', { b: onHold, c: {} }, 'c'],
  ['no ringing call', { b: ringing }, undefined],
  ['no call on a desk phone', { b: deskPhone }, undefined],
] as const)('activates %s', (_whom, others, next) => {
  list('a')
  for (const [callUuid, fields] of Object.entries(others)) list(callUuid, fields)
  setCurrentCall('a')
  removeCall('a')
  expect(getCurrentCall()?.callUuid).toBe(next)
})

it('selects the invitation that has been ringing longest', () => {
  list('a', ringing)
  list('b', ringing)
  list('c', { ...ringing, startTime: new Date(0) })
  list('desk', { ...ringing, ...deskPhone, startTime: new Date(0) })
  list('d', { ...ringing, direction: 'outbound', startTime: null })
  setPendingInvitationUuid('a')
  selectNextInvitationAfter('b')
  expect(getPendingInvitation()?.callUuid).toBe('a')
  selectNextInvitationAfter('a')
  expect(getPendingInvitation()?.callUuid).toBe('c')
  removeCall('c')
  expect(getPendingInvitation()?.callUuid).toBe('a')
  removeCall('b')
  removeCall('a')
  expect(getPendingInvitation()).toBeUndefined()
})

it('keeps a conference with one remaining call, and ends it with that call', () => {
  list('a')
  list('b')
  addToConference(['a'])
  addToConference(['b', 'a'])
  expect(store.get(conferenceAtom)?.callUuids).toEqual(['a', 'b'])
  removeCall('a')
  expect(store.get(conferenceAtom)?.callUuids).toEqual(['b'])
  removeCall('b')
  expect(store.get(conferenceAtom)).toBeUndefined()
  endConference()
})

it('reports the start and end of calls, and the end of the last one', () => {
  const events: string[] = []
  const unsubscribe = watchSoftphoneCalls({
    onCallStart: () => events.push('start'),
    onCallEnd: () => events.push('end'),
    onFinalCallEnd: () => events.push('final'),
  })
  list('a', ringing)
  list('a')
  list('a', onHold)
  list('b', deskPhone)
  removeCall('a')
  removeCall('b')
  list('c', ringing)
  removeCall('c')
  expect(events).toEqual(['start', 'end', 'end', 'final'])
  unsubscribe()
  store.set(callListAtom, new Map())
})
