// What can be said about calls by looking at their records.
import { CallStatus, isCallUnanswered, isEndedCallStatus } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'

/** By uuid, in the order in which the calls came up. */
export type CallList = ReadonlyMap<string, PhoneCall>

const MOST_CALLS = 2

export function isSoftphoneCall(call: PhoneCall): boolean {
  return call.callSource === 'softphone'
}

export function isUnansweredInbound(call: PhoneCall): boolean {
  return call.direction !== 'outbound' && isCallUnanswered(call.status)
}

/** The user and the other side can talk. */
export function isInConversation(call: PhoneCall | undefined): boolean {
  return call?.status === CallStatus.CONNECTED && !call.isOnHold
}

export function hasEnded(call: PhoneCall): boolean {
  return isEndedCallStatus(call.status)
}

/** Screens then offer no way to start another call. */
export function isAtMaxCallLimit(calls: CallList): boolean {
  return [...calls.values()].filter(call => call.status !== CallStatus.INITIAL).length >= MOST_CALLS
}

/** Whom the user is asked about next. A desk phone's call is answered there. */
export function findOldestRingingInbound(calls: CallList): PhoneCall | undefined {
  const ringing = [...calls.values()].filter(call => isSoftphoneCall(call) && isUnansweredInbound(call))
  return sortByStart(ringing, Number.NEGATIVE_INFINITY)[0]
}

/**
 * Whom the user is with after the active call has ended: somebody who is on the line already. After a call that
 * the user made, one who waits comes next.
 */
export function findNextActiveCall(ended: PhoneCall, calls: CallList): PhoneCall | undefined {
  const others = [...calls.values()].filter(call => isSoftphoneCall(call) && !isUnansweredInbound(call))
  return others.find(isInConversation) ?? (ended.direction === 'outbound' ? others[0] : undefined)
}

/** Equal times keep their order. */
export function sortByStart(calls: readonly PhoneCall[], withoutStart: number): PhoneCall[] {
  const startOf = (call: PhoneCall) => call.startTime?.getTime() ?? withoutStart
  return calls.toSorted((one, other) => Math.sign(startOf(one) - startOf(other)) || 0)
}
