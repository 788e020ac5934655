import { CallStatus } from '@/core/settings/call-status'
import { type CallList, isSoftphoneCall } from '@/telephony/calls/call-rules'

/** The uuids of those who can talk to each other: somebody who still rings is no part of a conversation. */
export function findJoinableCalls(calls: CallList): string[] {
  return [...calls.values()]
    .filter(call => isSoftphoneCall(call) && call.status === CallStatus.CONNECTED)
    .map(call => call.callUuid)
}
