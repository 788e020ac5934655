// The status of the softphone. For the current call see `calls/call-or-conference.ts`: it may continue while the phone
// is disconnected.
import { atom } from 'jotai'
import { microphonePermissionAtom } from '../audio/audio-devices'
import {
  SipRegistrationState,
  sipRegistrationStateAtom,
  TransportConnectionState,
  transportConnectionStateAtom,
} from '../sip/sip-state'

/** Whether the user can make and receive calls, and the reason if not. */
export const WebphoneStatus = {
  INITIAL: 'INITIAL',
  READY: 'READY',
  TRANSPORT_DISCONNECTED: 'TRANSPORT_DISCONNECTED',
  ERROR: 'ERROR',
  MIC_DENIED: 'MIC_DENIED',
} as const
export type WebphoneStatus = (typeof WebphoneStatus)[keyof typeof WebphoneStatus]

interface PhoneCondition {
  registration: SipRegistrationState
  transport: TransportConnectionState
  /** The permission state that the browser reports. */
  microphonePermission: string
}

export const webphoneStatusAtom = atom(get =>
  deriveWebphoneStatus({
    registration: get(sipRegistrationStateAtom),
    transport: get(transportConnectionStateAtom),
    microphonePermission: get(microphonePermissionAtom),
  }),
)

export function deriveWebphoneStatus({
  registration,
  transport,
  microphonePermission,
}: PhoneCondition): WebphoneStatus {
  if (registration === SipRegistrationState.Initial) return WebphoneStatus.INITIAL
  if (transport === TransportConnectionState.DISCONNECTED) return WebphoneStatus.TRANSPORT_DISCONNECTED
  if (registration !== SipRegistrationState.Registered) return WebphoneStatus.ERROR
  return microphonePermission === 'denied' ? WebphoneStatus.MIC_DENIED : WebphoneStatus.READY
}
