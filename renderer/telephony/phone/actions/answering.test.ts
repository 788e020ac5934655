import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { removeCall, setActiveCall, upsertCall } from '../../calls/call-list'
import { sipInstanceAtom } from '../../sip/sip-state'
import { answerCallWithEndCurrent, answerCallWithParkCurrent } from './answering'

it('cuts off and parks nobody for a caller who has given up in that moment', async () => {
  const end = vi.fn()
  const transferCall = vi.fn()
  const getCall = (callUuid: string) => (callUuid === 'talking' ? { end } : undefined)
  getDefaultStore().set(sipInstanceAtom, Object({ getCall, transferCall }))
  const call = {
    number: '+12025550101',
    name: null,
    startTime: null,
    isOnHold: false,
    isMuted: false,
    callSource: 'softphone',
    direction: 'inbound',
  } as const
  upsertCall({ ...call, callUuid: 'talking', status: 'CONNECTED' })
  setActiveCall('talking')
  await answerCallWithEndCurrent('gone')
  await answerCallWithParkCurrent('5901', 'gone')
  expect([end, transferCall].map(done => done.mock.calls.length)).toEqual([0, 0])

  upsertCall({ ...call, callUuid: 'waiting', status: 'RINGING' })
  await answerCallWithParkCurrent('5901', 'waiting')
  await answerCallWithEndCurrent('waiting')
  expect([end, transferCall].map(done => done.mock.calls.length)).toEqual([1, 1])
  removeCall('talking')
  removeCall('waiting')
  getDefaultStore().set(sipInstanceAtom, undefined)
})
