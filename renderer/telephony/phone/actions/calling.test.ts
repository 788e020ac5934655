import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { getCalls, removeCall, updateCall } from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { startCall } from './calling'

afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
})

it('calls a number once for a double click, and again after the call was answered', async () => {
  const call = vi.fn(async () => {})
  const client = { startCall: call, isConnected: () => true }
  getDefaultStore().set(sipInstanceAtom, Object.assign(Object.create(null), client))
  await Promise.all([startCall('(202) 555-0147'), startCall('2025550147')])
  await startCall('2025550147')
  expect(call).toHaveBeenCalledTimes(1)
  await startCall('2025550148')
  for (const callUuid of getCalls().keys()) updateCall(callUuid, { status: 'CONNECTED', isOnHold: true })
  await startCall('2025550147')
  expect(call).toHaveBeenCalledTimes(3)
})
