import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { getCall, removeCall, upsertCall } from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { parkCall, transferCall } from './transfers'

it('transfers a call once for several requests, and again after a rejected one', async () => {
  let rejectTransfer = (_reason: Error) => {}
  const refer = vi.fn(async () => {})
  refer.mockReturnValueOnce(
    new Promise((_resolve, reject) => {
      rejectTransfer = reject
    }),
  )
  getDefaultStore().set(sipInstanceAtom, Object({ getCall: () => ({}), transferCall: refer }))
  const rest = { number: '1', name: null, startTime: new Date(), isMuted: false, isOnHold: false } as const
  upsertCall({ callUuid: 'a', status: 'CONNECTED', callSource: 'softphone', direction: 'inbound', ...rest })
  const first = parkCall('a', '5901')
  expect([await parkCall('a', '5901'), await transferCall('a', '1002')]).toEqual([false, false])
  expect(refer).toHaveBeenCalledOnce()
  expect(getCall('a')?.isTransferred).toBe(true)
  rejectTransfer(new Error('The parking lot is occupied.'))
  expect(await first).toBe(false)
  expect(getCall('a')?.isTransferred).toBe(false)
  expect(await parkCall('a', '5902')).toBe(true)
  expect(await transferCall('a', '(202) 555-0143 x12')).toBe(true)
  expect(refer).toHaveBeenLastCalledWith({}, '2025550143', expect.any(Function))
  // The user typed the number of a parking lot, as on a desk phone.
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  expect(await transferCall('a', '5901')).toBe(true)
  expect(refer).toHaveBeenLastCalledWith({}, 'park+5901', expect.any(Function))
  removeCall('a')
  getDefaultStore().set(userSessionDataAtom, {})
  getDefaultStore().set(sipInstanceAtom, undefined)
})
