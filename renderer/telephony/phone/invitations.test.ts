import { afterEach, expect, it, vi } from 'vitest'
import { TAB_ID } from '@/core/page/tab-locks'
import type { PhoneCall } from '../../../bridge/calls'
import { getCall, getCalls, removeCall, upsertCall } from '../calls/call-list'
import { shareCallsWithOtherTabs } from '../calls/other-tabs'
import { handleIncomingInvite } from './invitations'

afterEach(() => {
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
  vi.unstubAllGlobals()
})

it.each<[string, Partial<PhoneCall>, boolean]>([
  ['rings in all tabs, even if the PBX gives the call another uuid in each', { status: 'RINGING' }, true],
  ['is busy while the user talks in another tab', { status: 'CONNECTED' }, false],
  ['is busy while the user calls in another tab', { status: 'RINGING', direction: 'outbound' }, false],
])('%s', async (_what, fields, isRinging) => {
  const held: { name: string }[] = []
  const request = async (name: string) => void held.push({ name: name.replace(TAB_ID, 'other-tab') })
  vi.stubGlobal('navigator', { locks: { request, query: async () => ({ held }) } })
  const handlers = { hold: vi.fn(), resume: vi.fn(), reject: vi.fn(), startConversation: vi.fn() }
  const stopSharing = shareCallsWithOtherTabs(handlers)
  const call = { number: '1', name: null, startTime: null, isOnHold: false, isMuted: false } as const
  upsertCall({
    ...call,
    callUuid: 'a',
    status: 'CONNECTED',
    direction: 'inbound',
    callSource: 'softphone',
    ...fields,
  })
  stopSharing()
  // From now on, the call belongs to another tab.
  removeCall('a')

  const [ring, reject] = [vi.fn(), vi.fn()]
  const session = { callUuid: 'b', remoteParty: { name: null, number: '1' }, hasEnded: false, ring, reject }
  await handleIncomingInvite(Object({ call: session, isClickToCall: false, isPageOrIntercom: false }))
  expect([ring.mock.calls.length, reject.mock.calls, getCall('b')?.status]).toEqual(
    isRinging ? [1, [], 'RINGING'] : [0, [['busy']], undefined],
  )
})
