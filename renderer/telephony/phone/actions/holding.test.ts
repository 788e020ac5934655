import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED } from '@/core/events/process-updated'
import {
  addToConference,
  getCall,
  getCalls,
  getCurrentCall,
  removeCall,
  setCurrentCall,
  updateCall,
  upsertCall,
} from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { activateOrHoldAnsweredCall, holdOtherCalls, switchCall } from './holding'

it('shows an error if a call in another tab cannot be put on hold', async () => {
  const createToast = vi.spyOn(appToaster, 'create')
  const held = [{ name: 'vantri-call other-tab a open' }]
  const request = async () => {
    throw new DOMException('The other tab did not release the lock in time.', 'TimeoutError')
  }
  vi.stubGlobal('navigator', { locks: { query: async () => ({ held }), request } })
  expect(await holdOtherCalls(['next'])).toBe(false)
  expect(createToast).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ type: 'error', title: "Couldn't put the call on hold" }),
  )
  expect(await holdOtherCalls(['a'])).toBe(true)
  expect(createToast).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
  createToast.mockRestore()
})

/** Adds a connected call and one on hold. `hold` is the response of the PBX. */
function listCallers(hold: () => Promise<void>): void {
  getDefaultStore().set(sipInstanceAtom, Object({ getCall: () => ({ hold }) }))
  const rest = { number: '1', name: null, startTime: null, isMuted: false, callSource: 'softphone' } as const
  for (const callUuid of ['first', 'other']) {
    const isOnHold = callUuid === 'other'
    upsertCall({ ...rest, callUuid, isOnHold, status: 'CONNECTED', direction: 'inbound' })
  }
  setCurrentCall('first')
}
afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
})

it('resumes the first call if the other one ends while the user switches to it', async () => {
  listCallers(async () => removeCall('other'))
  await switchCall('other')
  expect([...getCalls().values()]).toMatchObject([{ callUuid: 'first', isOnHold: false }])
})

it('continues with the rest of a conference if one of its callers hangs up while the user switches to it', async () => {
  listCallers(async () => {})
  const other = getCall('other')
  if (other) upsertCall({ ...other, callUuid: 'member' })
  addToConference(['other', 'member'])
  const getSession = (callUuid: string) => ({
    hold: async () => callUuid === 'other' && removeCall('other'),
  })
  getDefaultStore().set(sipInstanceAtom, Object({ getCall: getSession }))
  await switchCall('other')
  expect([...getCalls().values()].map(call => call.isOnHold)).toEqual([true, false])
  expect(getCurrentCall()?.callUuid).toBe('member')
})

it('resumes the rest of a conference if one of its calls cannot be put on hold for another call', async () => {
  listCallers(async () => {})
  const first = getCall('first')
  if (first) upsertCall({ ...first, callUuid: 'stuck' })
  addToConference(['first', 'stuck'])
  const hold = async () => {}
  const reject = () => Promise.reject(new Error('The PBX rejects it.'))
  const getSession = (callUuid: string) => ({
    hold: callUuid === 'stuck' ? reject : hold,
    isEstablished: true,
  })
  getDefaultStore().set(sipInstanceAtom, Object({ getCall: getSession }))
  await switchCall('other')
  await vi.waitFor(() =>
    expect([...getCalls().values()].map(call => call.isOnHold)).toEqual([false, true, false]),
  )
})

it('keeps one call on hold if the user switches back before the first switch has finished', async () => {
  listCallers(() => new Promise(resolve => setTimeout(resolve, 20)))
  const switching = switchCall('other')
  await vi.waitFor(() => expect(getCall('other')?.isHoldPending).toBe(true), { interval: 1 })
  await Promise.all([switching, switchCall('first')])
  expect(getCurrentCall()?.callUuid).toBe('first')
  expect([...getCalls().values()].map(call => call.isOnHold)).toEqual([false, true])
})

it('stays on an emergency call that is answered while the user switches to another call', async () => {
  listCallers(() => new Promise(resolve => setTimeout(resolve, 20)))
  const switching = switchCall('other')
  await vi.waitFor(() => expect(getCall('other')?.isHoldPending).toBe(true), { interval: 1 })
  const first = getCall('first')
  if (first) upsertCall({ ...first, callUuid: 'emergency', number: '911', isOnHold: false })
  await Promise.all([switching, activateOrHoldAnsweredCall('emergency')])
  expect(getCurrentCall()?.callUuid).toBe('emergency')
  expect([...getCalls().values()].map(call => call.isOnHold)).toEqual([true, true, false])
})

it('stays on the call to which the user has switched if a dialed party answers, and says that it waits', async () => {
  const showNotice = vi.fn()
  const unsubscribe = EmitterService.subscribe({ eventType: PROCESS_UPDATED, callback: showNotice })
  listCallers(() => new Promise(resolve => setTimeout(resolve, 20)))
  updateCall('first', { status: 'RINGING', direction: 'outbound' })
  const switching = switchCall('other')
  await vi.waitFor(() => expect(getCall('other')?.isHoldPending).toBe(true), { interval: 1 })
  updateCall('first', { status: 'CONNECTED' })
  await Promise.all([switching, activateOrHoldAnsweredCall('first')])
  unsubscribe()
  expect([...getCalls().values()].map(call => call.isOnHold)).toEqual([true, false])
  expect(getCurrentCall()?.callUuid).toBe('other')
  expect(showNotice).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ operation: 'call_held' }))
})
