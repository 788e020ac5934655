/*
 * Runs the sharing of call state against a fake shell bridge that writes each shared variable into
 * a plain object, which the tests then read. Sharing starts before each test and reacts
 * synchronously to changes in the default store, so a value can be checked right after the change
 * that causes it. Since the store outlives a test, its state is reset afterwards.
 */
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { protectUnsavedWork } from '@/core/session/unsaved-work'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { enableWebPhoneForTest } from '@/core/settings/mock-web-phone'
import { changeAppSettings } from '@/core/settings/stored-settings'
import type { PhoneCall } from '../../../bridge/calls'
import { getCalls, removeCall, setCurrentCall, upsertCall } from '../calls/call-list'
import { sipInstanceAtom } from '../sip/sip-state'
import { dismissCall } from './actions/calling'
import { previewPopupWithExampleCalls, startSharingCallState } from './window-state'

let shared: Record<string, unknown> = {}
let stop: () => void

beforeEach(() => {
  shared = {}
  const setValue = vi.fn((name: string, value: unknown) => {
    shared[name] = value
  })
  // The bridge must be in place before sharing starts, because it is looked up once at the start
  // and sharing does nothing without it.
  vi.stubGlobal('vantri', { sharedVariables: { setValue } })
  stop = startSharingCallState()
})
afterEach(() => {
  // Sharing stops first, so the resets below are no longer sent to the bridge.
  stop()
  setDoNotDisturb()
  changeAppSettings('webPhone', { isEnabled: false })
  getDefaultStore().set(userSessionDataAtom, {})
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  vi.unstubAllGlobals()
})

function list(
  callUuid: string,
  status: PhoneCall['status'],
  startTime: Date | null,
  direction: PhoneCall['direction'] = 'inbound',
): void {
  const rest = { isOnHold: false, isMuted: false, callSource: 'softphone' } as const
  upsertCall({ callUuid, status, number: '1', name: null, startTime, direction, ...rest })
}

it('shares whether any form has unsaved work', () => {
  const [stopFirst, stopSecond] = [protectUnsavedWork(), protectUnsavedWork()]
  const states = [shared.HasUnsavedWork]
  // Two forms are protected, so ending the first protection still leaves unsaved work. Only the
  // second one turns the value to false.
  for (const stopProtection of [stopFirst, stopSecond]) {
    stopProtection()
    states.push(shared.HasUnsavedWork)
  }
  expect(states).toEqual([true, true, false])
})

it('shares no unsaved work after the pages were closed, although their forms close last', () => {
  const stopProtection = protectUnsavedWork()
  expect(shared.HasUnsavedWork).toBe(true)
  // Stopping shares false itself, although the form is still protected. The later end of the
  // protection has no subscriber left.
  stop()
  stopProtection()
  expect(shared.HasUnsavedWork).toBe(false)
})

it('shares the calls with the other windows, the earliest first', () => {
  expect(shared).toMatchObject({ CallList: [], CallListHidesRinging: false })
  list('dialling', 'INITIAL', null, 'outbound')
  list('late', 'RINGING', new Date(2))
  list('early', 'CONNECTED', new Date(1))
  setCurrentCall('early')
  // Start times 1 and 2 come in that order, and the call without a start time sorts as infinitely
  // late, so it is last.
  expect(shared.CallList).toMatchObject([
    { callUuid: 'early' },
    { callUuid: 'late' },
    { callUuid: 'dialling' },
  ])
  setDoNotDisturb(0)
  // "Do not disturb" has no effect without a softphone, because the user could not turn it off.
  expect(shared.CallListHidesRinging).toBe(false)
  // Now the ringing inbound call is left out. The outbound call has no start time either, but it
  // stays because only unanswered inbound calls are hidden.
  enableWebPhoneForTest()
  expect(shared).toMatchObject({
    CallList: [{ callUuid: 'early' }, { callUuid: 'dialling' }],
    CallListHidesRinging: true,
  })
  // Hiding affects only the shared copy, and the list of this window keeps all three calls.
  expect(getCalls().size).toBe(3)
})

it('shares an example call until it is dismissed or a real call starts', async () => {
  const example = { isExample: true } as PhoneCall
  const showExample = () => previewPopupWithExampleCalls([{ ...example, callUuid: 'x' }])
  showExample()
  expect(shared.CallList).toMatchObject([{ callUuid: 'x' }])
  await dismissCall('x')
  expect(shared.CallList).toEqual([])
  showExample()
  // The update that sees both kinds of calls clears the example, which triggers another update
  // that shares the real call.
  list('real', 'RINGING', new Date(1))
  expect(shared.CallList).toMatchObject([{ callUuid: 'real' }])
  // This request is ignored because a real call is listed, so the example doesn't appear once that
  // call is removed.
  showExample()
  removeCall('real')
  expect(shared.CallList).toEqual([])
})

it('shares whether the user can take calls, on the softphone or as an agent with a desk phone', () => {
  expect(shared.SipConnected).toBe(false)
  getDefaultStore().set(userSessionDataAtom, { agentStatusesEnabled: true })
  changeAppSettings('callCenter', { isEnabled: true })
  expect(shared.SipConnected).toBe(true)
  // With the softphone enabled, agent mode no longer counts. There is no SIP client yet, so the
  // value drops to false.
  changeAppSettings('webPhone', { isEnabled: true })
  expect(shared.SipConnected).toBe(false)
  getDefaultStore().set(sipInstanceAtom, Object.assign(Object.create(null), { isConnected: () => true }))
  expect(shared.SipConnected).toBe(true)
  // The general cleanup resets neither the SIP client nor the call center setting, so this test
  // has to do it.
  getDefaultStore().set(sipInstanceAtom, undefined)
  changeAppSettings('webPhone', { isEnabled: false })
  changeAppSettings('callCenter', { isEnabled: false })
})
