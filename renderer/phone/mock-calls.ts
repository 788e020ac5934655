// For tests: adds calls to the call list without a SIP connection.
import { getDefaultStore } from 'jotai'
import { vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import {
  endConference,
  getCalls,
  removeCall,
  setCurrentCall,
  setPendingInvitationUuid,
  upsertCall,
} from '@/telephony/calls/call-list'
import {
  SipRegistrationState,
  sipRegistrationStateAtom,
  TransportConnectionState,
  transportConnectionStateAtom,
} from '@/telephony/sip/sip-state'
import type { PhoneCall } from '../../bridge/calls'

const CALL: Omit<PhoneCall, 'callUuid'> = {
  status: 'CONNECTED',
  number: '+12025550101',
  name: 'Maria Lopez',
  startTime: null,
  isOnHold: false,
  isMuted: false,
  callSource: 'softphone',
  direction: 'inbound',
}

/**
 * Replaces the call list. Each key is the UUID of its call. The first ringing inbound call is the pending invitation.
 * The first of the others that isn't on hold becomes the current call.
 */
export function mockCalls(calls: Record<string, Partial<PhoneCall>>): void {
  vi.spyOn(Logger.prototype, 'log').mockImplementation(() => {})
  clearMockCalls()
  getDefaultStore().set(transportConnectionStateAtom, TransportConnectionState.CONNECTED)
  getDefaultStore().set(sipRegistrationStateAtom, SipRegistrationState.Registered)
  for (const [callUuid, fields] of Object.entries(calls)) upsertCall({ ...CALL, callUuid, ...fields })
  const all = [...getCalls().values()]
  const isRinging = (call: PhoneCall) => call.status === 'RINGING' && call.direction === 'inbound'
  setCurrentCall(all.find(call => !isRinging(call) && !call.isOnHold)?.callUuid ?? null)
  setPendingInvitationUuid(all.find(isRinging)?.callUuid ?? null)
}

export function clearMockCalls(): void {
  endConference()
  for (const callUuid of getCalls().keys()) removeCall(callUuid)
}
