import { atom } from 'jotai'
import { CallStatus } from '@/core/settings/call-status'
import { microphonePermissionAtom } from '../audio/audio-devices'
import { activeCallAtom } from '../calls/call-list'
import {
  SipRegistrationState,
  sipRegistrationStateAtom,
  TransportConnectionState,
  transportConnectionStateAtom,
} from '../sip/sip-state'

/** The softphone in one word. */
export const WebphoneStatus = {
  INITIAL: 'INITIAL',
  READY: 'READY',
  CALL_CONNECTING: 'CALL_CONNECTING',
  RINGING: 'RINGING',
  CALL_ACTIVE: 'CALL_ACTIVE',
  TRANSPORT_DISCONNECTED: 'TRANSPORT_DISCONNECTED',
  ERROR: 'ERROR',
  MIC_DENIED: 'MIC_DENIED',
} as const
export type WebphoneStatus = (typeof WebphoneStatus)[keyof typeof WebphoneStatus]

interface PhoneCondition {
  registration: SipRegistrationState
  transport: TransportConnectionState
  /** In the platform's own words. */
  microphonePermission: string
  activeCallStatus: CallStatus | undefined
}

export const webphoneStatusAtom = atom(get =>
  deriveWebphoneStatus({
    registration: get(sipRegistrationStateAtom),
    transport: get(transportConnectionStateAtom),
    microphonePermission: get(microphonePermissionAtom),
    activeCallStatus: get(activeCallAtom)?.status,
  }),
)

/** What keeps the user from calling comes before the call. */
export function deriveWebphoneStatus({
  registration,
  transport,
  microphonePermission,
  activeCallStatus,
}: PhoneCondition): WebphoneStatus {
  if (registration === SipRegistrationState.Initial) return WebphoneStatus.INITIAL
  if (transport === TransportConnectionState.DISCONNECTED) return WebphoneStatus.TRANSPORT_DISCONNECTED
  if (registration !== SipRegistrationState.Registered) return WebphoneStatus.ERROR
  if (microphonePermission === 'denied') return WebphoneStatus.MIC_DENIED
  switch (activeCallStatus) {
    case CallStatus.INITIAL:
    case CallStatus.CONNECTING:
      return WebphoneStatus.CALL_CONNECTING
    case CallStatus.RINGING:
      return WebphoneStatus.RINGING
    case CallStatus.CONNECTED:
      return WebphoneStatus.CALL_ACTIVE
    default:
      return WebphoneStatus.READY
  }
}
