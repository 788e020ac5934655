import { useAtomValue } from 'jotai'
import type { SipClient } from './sip-client'
import { sipInstanceAtom, transportConnectionStateAtom } from './sip-state'

/** Returns the SIP client of the page, and whether it is connected. @public */
export function useSipInstanceState(): { sipInstance: SipClient | undefined; isConnected: boolean } {
  const sipInstance = useAtomValue(sipInstanceAtom)
  const isConnected = useAtomValue(transportConnectionStateAtom) === 'CONNECTED'
  return { sipInstance, isConnected: isConnected && sipInstance !== undefined }
}
