import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { PhoneCall } from '../../../../bridge/calls'
import { getCalls, removeCall, setCurrentCall, upsertCall } from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { answerCallWithEndCurrent, answerCallWithParkCurrent } from './answering'

const end = vi.fn()
const transferCall = vi.fn()
const first = { end }

beforeEach(() => {
  const getCall = (callUuid: string) => (callUuid === 'first' ? first : undefined)
  getDefaultStore().set(sipInstanceAtom, Object({ getCall, transferCall }))
})
afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
  end.mockClear()
  transferCall.mockClear()
})

function list(callUuid: string, status: PhoneCall['status'], isOnHold = false): void {
  const fields = { number: '+12025550101', name: null, startTime: null, isMuted: false } as const
  upsertCall({ ...fields, callUuid, status, isOnHold, callSource: 'softphone', direction: 'inbound' })
}

it('ends or parks no call for a caller who has just hung up', async () => {
  list('first', 'CONNECTED')
  setCurrentCall('first')
  await answerCallWithEndCurrent('next')
  await answerCallWithParkCurrent('5901', 'next')
  expect([end.mock.calls, transferCall.mock.calls]).toEqual([[], []])
  list('next', 'RINGING')
  await answerCallWithEndCurrent('next')
  expect(end).toHaveBeenCalledOnce()
})

it('parks the call on hold if there is no active call', async () => {
  list('first', 'CONNECTED', true)
  setCurrentCall(null)
  list('next', 'RINGING')
  await answerCallWithParkCurrent('5901', 'next')
  expect(transferCall).toHaveBeenCalledExactlyOnceWith(first, 'park+5901')
})
