// How the softphone stands with its PBX, for whoever shows it or decides by it.
import { atom, getDefaultStore } from 'jotai'
import type { SipClient } from './sip-client'

export const SipRegistrationState = {
  Initial: 'Initial',
  Registered: 'Registered',
  Unregistered: 'Unregistered',
  Terminated: 'Terminated',
} as const
export type SipRegistrationState = (typeof SipRegistrationState)[keyof typeof SipRegistrationState]

export const TransportConnectionState = {
  INITIAL: 'INITIAL',
  CONNECTED: 'CONNECTED',
  DISCONNECTED: 'DISCONNECTED',
} as const
export type TransportConnectionState =
  (typeof TransportConnectionState)[keyof typeof TransportConnectionState]

export const sipRegistrationStateAtom = atom<SipRegistrationState>(SipRegistrationState.Initial)
export const transportConnectionStateAtom = atom<TransportConnectionState>(TransportConnectionState.INITIAL)

/** Why the last registration or connection failed; null once one succeeds. */
export const sipRegistrationErrorAtom = atom<Error | null>(null)

/** Set it to have the phone connect anew at once; the phone clears it. */
export const sipConnectionRefreshAtom = atom(false)

/** The page's one client, while it has one. */
export const sipInstanceAtom = atom<SipClient | undefined>(undefined)

export function getSipClient(): SipClient | undefined {
  return getDefaultStore().get(sipInstanceAtom)
}
