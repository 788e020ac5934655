import { getDefaultStore } from 'jotai'
import { CallStatus } from '@/core/settings/call-status'
import { callListAtom, getCalls } from './call-list'
import { type CallList, isSoftphoneCall } from './call-rules'

/** What others want to know of the softphone's calls without following the list. */
export interface CallMoments {
  /** Somebody is on the line. */
  onCallStart?: () => void
  onCallEnd?: () => void
  /** No call is left, on whichever phone. */
  onFinalCallEnd?: () => void
}

/** The result ends it. */
export function followCallMoments({ onCallStart, onCallEnd, onFinalCallEnd }: CallMoments): () => void {
  let previous = getCalls()
  return getDefaultStore().sub(callListAtom, () => {
    const before = previous
    previous = getCalls()
    const ended = [...before.values()].filter(call => isSoftphoneCall(call) && !previous.has(call.callUuid))
    const connected = [...previous.values()].filter(
      call => isSoftphoneCall(call) && isConnected(previous, call.callUuid),
    )
    for (const call of connected) if (!isConnected(before, call.callUuid)) onCallStart?.()
    for (const _call of ended) onCallEnd?.()
    if (ended.length > 0 && previous.size === 0) onFinalCallEnd?.()
  })
}

function isConnected(calls: CallList, callUuid: string): boolean {
  return calls.get(callUuid)?.status === CallStatus.CONNECTED
}
