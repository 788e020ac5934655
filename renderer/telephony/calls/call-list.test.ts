import { getDefaultStore } from 'jotai'
import { afterEach, expect, it } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import {
  callListAtom,
  conferenceAtom,
  endConference,
  getActiveCall,
  getCalls,
  getPendingInvitation,
  joinConference,
  passOverInvitation,
  removeCall,
  setActiveCall,
  setPendingInvitation,
  upsertCall,
} from './call-list'
import { followCallMoments } from './call-moments'

const store = getDefaultStore()

afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
})

/** Seconds after the first call. */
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

it('keeps the place of a call that changes', () => {
  list('a')
  list('b')
  list('a', { isOnHold: true })
  expect([...getCalls().keys()]).toEqual(['a', 'b'])
  removeCall('a')
  list('a')
  expect([...getCalls().keys()]).toEqual(['b', 'a'])
})

const held = { isOnHold: true }
const ringing = { status: 'RINGING' } as const
const deskPhone = { callSource: 'deskphone' } as const

it.each([
  ['nobody after an incoming call while another waits', 'inbound', { b: held }, undefined],
  ['the one who waits after a call that the user made', 'outbound', { b: held }, 'b'],
  ['somebody on the line before somebody who waits', 'outbound', { b: held, c: {} }, 'c'],
  ['whoever is on the line', 'inbound', { b: held, c: {} }, 'c'],
  ['nobody who has not been answered', 'outbound', { b: ringing }, undefined],
  ['nobody on a desk phone', 'outbound', { b: deskPhone }, undefined],
] as const)('turns to %s', (_whom, direction, others, next) => {
  list('a', { direction })
  for (const [callUuid, fields] of Object.entries(others)) list(callUuid, fields)
  setActiveCall('a')
  removeCall('a')
  expect(getActiveCall()?.callUuid).toBe(next)
})

it('asks about the call that has rung longest', () => {
  list('a', ringing)
  list('b', ringing)
  list('c', { ...ringing, startTime: new Date(0) })
  list('desk', { ...ringing, ...deskPhone, startTime: new Date(0) })
  list('d', { ...ringing, direction: 'outbound', startTime: null })
  setPendingInvitation('a')
  passOverInvitation('b')
  expect(getPendingInvitation()?.callUuid).toBe('a')
  passOverInvitation('a')
  expect(getPendingInvitation()?.callUuid).toBe('c')
  removeCall('c')
  expect(getPendingInvitation()?.callUuid).toBe('a')
  removeCall('b')
  removeCall('a')
  expect(getPendingInvitation()).toBeUndefined()
})

it('lets the last one of a conference go on alone, and ends it with that one', () => {
  list('a')
  list('b')
  joinConference(['a'])
  joinConference(['b', 'a'])
  expect(store.get(conferenceAtom)?.callUuids).toEqual(['a', 'b'])
  removeCall('a')
  expect(store.get(conferenceAtom)?.callUuids).toEqual(['b'])
  removeCall('b')
  expect(store.get(conferenceAtom)).toBeUndefined()
  endConference()
})

it('tells when calls begin and end, and when the last one does', () => {
  const heard: string[] = []
  const unfollow = followCallMoments({
    onCallStart: () => heard.push('start'),
    onCallEnd: () => heard.push('end'),
    onFinalCallEnd: () => heard.push('final'),
  })
  list('a', ringing)
  list('a')
  list('a', held)
  list('b', deskPhone)
  removeCall('a')
  removeCall('b')
  list('c', ringing)
  removeCall('c')
  expect(heard).toEqual(['start', 'end', 'end', 'final'])
  unfollow()
  store.set(callListAtom, new Map())
})
