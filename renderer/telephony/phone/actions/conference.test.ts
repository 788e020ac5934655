import { getDefaultStore } from 'jotai'
import { afterEach, expect, it } from 'vitest'
import type { PhoneCall } from '../../../../shell/bridge/contract'
import {
  getActiveCall,
  getCalls,
  getConference,
  removeCall,
  setActiveCall,
  upsertCall,
} from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { mergeCalls, splitCalls } from './conference'

afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
})

function list(callUuid: string, status: PhoneCall['status'], isOnHold = false): void {
  const rest = { number: '1', name: null, startTime: new Date(), isMuted: true } as const
  upsertCall({ callUuid, status, isOnHold, callSource: 'softphone', direction: 'outbound', ...rest })
}

it('joins those who are on the line, whomever the user was about to call, and parts them again', async () => {
  const getCall = () => ({ hold: async () => {} })
  getDefaultStore().set(sipInstanceAtom, Object.assign(Object.create(null), { getCall }))
  list('a', 'CONNECTED', true)
  list('b', 'CONNECTED', true)
  list('dialled', 'RINGING')
  setActiveCall('dialled')
  await mergeCalls(['a', 'b', 'dialled', 'gone'])
  expect(getConference()?.callUuids).toEqual(['a', 'b'])
  expect(getActiveCall()?.callUuid).toBe('a')
  expect([...getCalls().values()].map(call => [call.isOnHold, call.isMuted])).toEqual([
    [false, false],
    [false, false],
    [false, true],
  ])
  await splitCalls()
  expect(getConference()).toBeUndefined()
  expect([...getCalls().values()].map(call => call.isOnHold)).toEqual([false, true, false])
})
