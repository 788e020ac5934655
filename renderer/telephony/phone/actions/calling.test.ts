import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED } from '@/core/events/process-updated'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { recentlyDialedCallsByPbxAtom } from '@/telephony/recent-calls/recently-dialed-calls'
import { getCalls, getCurrentCall, removeCall, updateCall, upsertCall } from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { startCall } from './calling'
import { activateOrHoldAnsweredCall } from './holding'

afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
})

function connectPhone() {
  const call = vi.fn(async () => {})
  const client = { startCall: call, isConnected: () => true }
  getDefaultStore().set(sipInstanceAtom, Object.assign(Object.create(null), client))
  return call
}

it('calls a number once for a double click, and again after the call was answered', async () => {
  const call = connectPhone()
  await Promise.all([startCall('(202) 555-0147'), startCall('2025550147')])
  await startCall('2025550147')
  expect(call).toHaveBeenCalledTimes(1)
  await startCall('2025550148')
  for (const callUuid of getCalls().keys()) updateCall(callUuid, { status: 'CONNECTED', isOnHold: true })
  await startCall('2025550147')
  expect(call).toHaveBeenCalledTimes(3)
})

it('connects an emergency call at once and without a caller ID, although the PBX does not hold the other call', async () => {
  const call = vi.fn(async () => {})
  let confirmHold = () => {}
  const hold = () => new Promise<void>(resolve => (confirmHold = resolve))
  getDefaultStore().set(
    sipInstanceAtom,
    Object({ startCall: call, isConnected: () => true, getCall: () => ({ hold }) }),
  )
  const party = { number: '2025550147', name: null, callSource: 'softphone', direction: 'inbound' } as const
  const state = { status: 'CONNECTED', startTime: null, isMuted: false, isOnHold: false } as const
  upsertCall({ callUuid: 'patient', ...party, ...state })
  expect(await startCall('911', '+12025550102')).toBe(true)
  expect(call).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ target: '911', callerId: undefined }),
  )

  const { callUuid = '' } = getCurrentCall() ?? {}
  updateCall(callUuid, { status: 'CONNECTED' })
  const holding = activateOrHoldAnsweredCall(callUuid)
  await new Promise(resolve => setTimeout(resolve))
  confirmHold()
  await holding
  expect(getCurrentCall()?.number).toBe('911')
  expect([...getCalls().values()].map(({ isOnHold }) => isOnHold)).toEqual([true, false])
})

it('lists the number that was dialed, not the text of the link', async () => {
  connectPhone()
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  await startCall('1-800-FLOWERS')
  const [recent] = getDefaultStore().get(recentlyDialedCallsByPbxAtom).get(7) ?? []
  expect(recent?.contact.defaultNumber.number).toBe('8003569377')
})

it('recognizes the number of a parking lot, however the user has dialed it', async () => {
  const call = connectPhone()
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  await startCall('5901', '+12025550102')
  expect(getCurrentCall()).toMatchObject({ name: 'Parking 1', isUnparked: true })
  expect(call).toHaveBeenLastCalledWith(expect.objectContaining({ target: '5901', callerId: undefined }))
})

it('advises to dial an emergency number on a telephone if the call fails', async () => {
  const showNotice = vi.fn()
  const unsubscribe = EmitterService.subscribe({ eventType: PROCESS_UPDATED, callback: showNotice })
  for (const number of ['911', '2025550147']) expect(await startCall(number)).toBe(false)
  unsubscribe()
  const advice = 'Dial 911 directly on a telephone.'
  expect(showNotice.mock.calls.map(([notice]) => notice.message)).toEqual([advice, undefined])

  const createToast = vi.spyOn(appToaster, 'create').mockReturnValue('')
  const call = vi.fn().mockRejectedValue(new DOMException('', 'NotAllowedError'))
  getDefaultStore().set(sipInstanceAtom, Object({ startCall: call, isConnected: () => true }))
  for (const number of ['911', '2025550147']) expect(await startCall(number)).toBe(false)
  expect(createToast.mock.calls.map(([toast]) => toast.description)).toEqual([advice, undefined])
})
