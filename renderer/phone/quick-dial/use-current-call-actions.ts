// State and actions of the current call for the rows of the quick dial list.
import { atom, getDefaultStore, useAtomValue } from 'jotai'
import { useAtomSlice } from '@/core/storage/atom-slice'
import {
  activeCallUuidAtom,
  callActionsAtom,
  callListAtom,
  currentCallAtom,
} from '@/telephony/calls/call-list'
import { isAtMaxCallLimit } from '@/telephony/calls/call-rules'
import { phoneActions } from '@/telephony/phone/phone-actions'

const canTransferAtom = atom(get => {
  const actions = get(callActionsAtom).get(get(activeCallUuidAtom) ?? '')
  return actions?.includes('transfer') ?? false
})

export function useCurrentCallActions() {
  return {
    hasCall: useAtomSlice(currentCallAtom, Boolean),
    /** Whether the call can be parked or transferred. */
    canTransfer: useAtomValue(canTransferAtom),
    /** The number of the remote party, to whom the call can't be transferred. */
    remoteNumber: useAtomSlice(currentCallAtom, call => call?.number ?? ''),
    /** Whether the maximum number of calls is reached. */
    isAtCallLimit: useAtomSlice(callListAtom, isAtMaxCallLimit),
    park: (lotNumber: string) => withActiveCall(callUuid => phoneActions.parkCall(callUuid, lotNumber)),
    transfer: (target: string) => withActiveCall(callUuid => phoneActions.transferCall(callUuid, target)),
  }
}

function withActiveCall(callback: (callUuid: string) => unknown): void {
  const call = getDefaultStore().get(currentCallAtom)
  if (call) callback(call.callUuid)
}
