import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/page/toasts'
import {
  getActiveCall,
  getCall,
  getCalls,
  removeCall,
  setActiveCall,
  upsertCall,
} from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { holdOthers, switchCall } from './holding'

it('says here that a call in another tab could not be held: the next one is not taken', async () => {
  const createToast = vi.spyOn(appToaster, 'create')
  const held = [{ name: 'vantri-call other-tab a open' }]
  const request = async () => {
    throw new DOMException('The other tab did not let go in time.', 'TimeoutError')
  }
  vi.stubGlobal('navigator', { locks: { query: async () => ({ held }), request } })
  expect(await holdOthers(['next'])).toBe(false)
  expect(createToast).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ type: 'error', title: "Couldn't put the call on hold" }),
  )
  expect(await holdOthers(['a'])).toBe(true)
  expect(createToast).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
  createToast.mockRestore()
})

/** Two callers, the first on the line, and how the PBX takes their holds. */
function listCallers(hold: () => Promise<void>): void {
  getDefaultStore().set(sipInstanceAtom, Object({ getCall: () => ({ hold }) }))
  const rest = { number: '1', name: null, startTime: null, isMuted: false, callSource: 'softphone' } as const
  for (const callUuid of ['first', 'other']) {
    const isOnHold = callUuid === 'other'
    upsertCall({ ...rest, callUuid, isOnHold, status: 'CONNECTED', direction: 'inbound' })
  }
  setActiveCall('first')
}
afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
})

it('is back with the first caller when the other one hangs up in the moment of the switch', async () => {
  listCallers(async () => removeCall('other'))
  await switchCall('other')
  expect([...getCalls().values()]).toMatchObject([{ callUuid: 'first', isOnHold: false }])
})

it('leaves nobody on an open line when the user switches back before the switch is through', async () => {
  listCallers(() => new Promise(resolve => setTimeout(resolve, 20)))
  const switching = switchCall('other')
  await vi.waitFor(() => expect(getCall('other')?.isHoldPending).toBe(true), { interval: 1 })
  await Promise.all([switching, switchCall('first')])
  expect(getActiveCall()?.callUuid).toBe('first')
  expect([...getCalls().values()].map(call => call.isOnHold)).toEqual([false, true])
})
