import { CallStatus } from '@/core/settings/call-status'
import { type CallList, isSoftphoneCall } from '@/telephony/calls/call-rules'

/**
 * Returns the UUIDs of the softphone calls that can be merged into a conference, including the current call. Ringing
 * calls can't be merged.
 */
export function getMergeableCallUuids(calls: CallList): string[] {
  return [...calls.values()]
    .filter(call => isSoftphoneCall(call) && call.status === CallStatus.CONNECTED)
    .map(call => call.callUuid)
}
