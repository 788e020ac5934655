// The connection state of the softphone.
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

/** The error of the last registration or connection; null after it has succeeded. */
export const sipRegistrationErrorAtom = atom<Error | null>(null)

/** Set this to true to reconnect the phone immediately. The phone resets it. */
export const sipConnectionRefreshAtom = atom(false)

/** The SIP client of the page, if there is one. */
export const sipInstanceAtom = atom<SipClient | undefined>(undefined)

export function getSipClient(): SipClient | undefined {
  return getDefaultStore().get(sipInstanceAtom)
}
