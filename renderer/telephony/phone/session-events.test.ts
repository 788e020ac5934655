/*
 * Feeds fake SIP sessions to the session event handlers and checks what happens to the listed
 * calls and to the session's hold method. The calls live in a store that the tests share, so each
 * test leaves an empty list, no SIP client and a cleared mock behind.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import { getCall, getCalls, getCurrentCall, removeCall, setCurrentCall, upsertCall } from '../calls/call-list'
import { sipInstanceAtom } from '../sip/sip-state'
import { handleCallProgress, handleSipSessionState } from './session-events'

const hold = vi.fn(async (_isOnHold: boolean) => {})

afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
  hold.mockClear()
  vi.unstubAllGlobals()
})

function list(callUuid: string, fields: Partial<PhoneCall>): void {
  const rest = { number: '1', name: null, startTime: null, isOnHold: false, isMuted: false } as const
  // Fields given by the test come last, so they override the defaults of a connected inbound call.
  upsertCall({
    callUuid,
    ...rest,
    status: 'CONNECTED',
    direction: 'inbound',
    callSource: 'softphone',
    ...fields,
  })
}

it.each<[string, Record<string, Partial<PhoneCall>>, string[], boolean]>([
  ['holds an outbound call that is answered during another call', { patient: {} }, [], true],
  ['holds it during a call in another tab', {}, ['vantri-call other-tab b open'], true],
  ['connects it if the other call is on hold', { patient: { isOnHold: true } }, [], false],
  [
    'connects the first of two outbound calls that is answered',
    { second: { status: 'RINGING', direction: 'outbound' } },
    [],
    false,
  ],
])('%s', async (_what, others, locks, isOnHold) => {
  const query = vi.fn(async () => ({ held: locks.map(name => ({ name })) }))
  vi.stubGlobal('navigator', { locks: { query, request: async () => {} } })
  // The client returns the same session for any call id, so the hold mock records requests for
  // whichever call is held.
  getDefaultStore().set(sipInstanceAtom, Object({ getCall: () => ({ hold }) }))
  list('late', { status: 'RINGING', direction: 'outbound' })
  setCurrentCall('late')
  for (const [callUuid, fields] of Object.entries(others)) {
    list(callUuid, fields)
    setCurrentCall(callUuid)
  }
  handleSipSessionState(Object({ callUuid: 'late', direction: 'outbound' }), 'Established')
  // The handler starts holding or activating without awaiting it, so the result has to be polled
  // for.
  await vi.waitFor(() => expect(getCalls().get('late')?.isOnHold).toBe(isOnHold))
  // A held call gives way to the patient's call if this tab has one. With the call in another tab,
  // it stays current although it is on hold.
  await vi.waitFor(() => expect(getCurrentCall()?.callUuid === 'late').toBe(!isOnHold || !others.patient))
  expect(hold.mock.calls).toEqual(isOnHold ? [[true]] : [])
})

it('marks an answered call while its audio is not connected', () => {
  list('a', { status: 'RINGING' })
  const session = Object({ callUuid: 'a', direction: 'inbound', isAwaitingMedia: true })
  handleSipSessionState(session, 'Established')
  expect(getCall('a')).toMatchObject({ status: 'CONNECTED', isAwaitingMedia: true })
  // Audio that connects and is then interrupted changes only the flag, and the call stays
  // connected.
  for (const isAwaitingMedia of [false, true]) {
    handleCallProgress(Object({ ...session, isAwaitingMedia }))
    expect(getCall('a')).toMatchObject({ status: 'CONNECTED', isAwaitingMedia })
  }
})
