import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { PhoneCall } from '../../../../bridge/calls'
import {
  getCalls,
  getCurrentCall,
  removeCall,
  setCurrentCall,
  updateCall,
  upsertCall,
} from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { answerCall, answerCallWithEndCurrent, answerCallWithParkCurrent } from './answering'

const end = vi.fn()
const hold = vi.fn()
const transferCall = vi.fn()
const openMicrophone = vi.fn(async () => {})
const answer = vi.fn(async () => true)
const first = { end, hold }

beforeEach(() => {
  const next = { answer, openMicrophone }
  const getCall = (callUuid: string) => (callUuid === 'first' ? first : next)
  getDefaultStore().set(sipInstanceAtom, Object({ getCall, transferCall }))
})
afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  getDefaultStore().set(sipInstanceAtom, undefined)
  vi.clearAllMocks()
})

function list(callUuid: string, status: PhoneCall['status'], rest: Partial<PhoneCall> = {}): void {
  const fields = {
    number: '+12025550101',
    name: null,
    startTime: null,
    isMuted: false,
    isOnHold: false,
  } as const
  upsertCall({ ...fields, callUuid, status, callSource: 'softphone', direction: 'inbound', ...rest })
}

it('ends, parks or holds no call for a caller who has just hung up', async () => {
  list('first', 'CONNECTED')
  setCurrentCall('first')
  await answerCallWithEndCurrent('next')
  await answerCallWithParkCurrent('5901', 'next')
  await answerCall('next')
  expect([end.mock.calls, transferCall.mock.calls, hold.mock.calls]).toEqual([[], [], []])
  list('next', 'RINGING')
  await answerCallWithEndCurrent('next')
  expect(end).toHaveBeenCalledOnce()
})

it('does not end the current call if the next caller hangs up while the user answers, or answering fails', async () => {
  list('first', 'CONNECTED')
  setCurrentCall('first')
  list('next', 'RINGING')
  answer.mockResolvedValueOnce(false).mockRejectedValueOnce(new DOMException('', 'NotFoundError'))
  await answerCallWithEndCurrent('next')
  await answerCallWithEndCurrent('next')
  expect([end.mock.calls, hold.mock.calls]).toEqual([[], []])
  expect(getCurrentCall()?.callUuid).toBe('first')
})

it('does not park the current call if there is no microphone to answer the next one', async () => {
  list('first', 'CONNECTED')
  setCurrentCall('first')
  list('next', 'RINGING')
  openMicrophone.mockRejectedValueOnce(new DOMException('', 'NotFoundError'))
  await answerCallWithParkCurrent('5901', 'next')
  expect(transferCall).not.toHaveBeenCalled()
  expect(getCurrentCall()?.callUuid).toBe('first')
})

it('parks the call on hold if there is no active call', async () => {
  list('first', 'CONNECTED', { isOnHold: true })
  setCurrentCall(null)
  list('next', 'RINGING')
  await answerCallWithParkCurrent('5901', 'next')
  expect(transferCall).toHaveBeenCalledExactlyOnceWith(first, 'park+5901', expect.any(Function))
})

it('does not end a call on hold, although it is the current one since the other caller has hung up', async () => {
  list('first', 'CONNECTED', { isOnHold: true })
  setCurrentCall('first')
  list('next', 'RINGING')
  await answerCallWithEndCurrent('next')
  expect(end).not.toHaveBeenCalled()
  expect(getCurrentCall()?.callUuid).toBe('next')
})

it('does not put the current call on hold to answer one that the user has dialed', async () => {
  list('first', 'CONNECTED')
  setCurrentCall('first')
  list('dialed', 'RINGING', { direction: 'outbound' })
  await answerCall('dialed')
  expect(hold).not.toHaveBeenCalled()
})

it('ends the calls that the user has dialed without an answer, but not one to the emergency services', async () => {
  list('first', 'RINGING', { direction: 'outbound' })
  const getEndedCalls = async (fields: Partial<PhoneCall>) => {
    updateCall('first', fields)
    list('next', 'RINGING')
    await answerCall('next')
    return end.mock.calls.length
  }
  // The PBX connects a retrieved caller at once.
  expect(await getEndedCalls({ number: '5901', isUnparked: true })).toBe(0)
  expect(await getEndedCalls({ number: '911', isUnparked: false })).toBe(0)
  expect(await getEndedCalls({ number: '1003' })).toBe(1)
})
