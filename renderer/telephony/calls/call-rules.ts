// Pure functions on call records.
import { CallStatus, isCallUnanswered, isEndedCallStatus } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'

/** Calls by uuid, in the order in which they started. */
export type CallList = ReadonlyMap<string, PhoneCall>

const MAX_CALLS = 2

export function isSoftphoneCall(call: PhoneCall): boolean {
  return call.callSource === 'softphone'
}

export function isUnansweredInbound(call: PhoneCall): boolean {
  return call.direction !== 'outbound' && isCallUnanswered(call.status)
}

/** Returns whether the user waits for the remote party to answer. True while a parked call is being retrieved. */
export function isUnansweredOutbound(call: PhoneCall): boolean {
  return call.direction === 'outbound' && isCallUnanswered(call.status)
}

/** Returns whether the user and the remote party can hear each other. */
export function isConnectedNotOnHold(call: PhoneCall | undefined): boolean {
  return call?.status === CallStatus.CONNECTED && !call.isOnHold
}

export function hasCallEnded(call: PhoneCall): boolean {
  return isEndedCallStatus(call.status)
}

/** Returns whether the user has reached the limit at which the UI no longer offers to start a call. */
export function isAtMaxCallLimit(calls: CallList): boolean {
  return [...calls.values()].filter(call => call.status !== CallStatus.INITIAL).length >= MAX_CALLS
}

/** Returns the next invitation to show. Calls on a desk phone are answered there. */
export function findOldestRingingInbound(calls: CallList): PhoneCall | undefined {
  const ringing = [...calls.values()].filter(call => isSoftphoneCall(call) && isUnansweredInbound(call))
  return sortCallsByStart(ringing, Number.NEGATIVE_INFINITY)[0]
}

/** Returns the call that becomes the current one after another has ended: preferably one on which the user is talking. */
export function findNextCurrentCall(calls: CallList): PhoneCall | undefined {
  const others = [...calls.values()].filter(call => isSoftphoneCall(call) && !isUnansweredInbound(call))
  return others.find(isConnectedNotOnHold) ?? others[0]
}

/** Sorts calls by start time, the oldest first. Calls without a start time count as started at `defaultStart`. */
export function sortCallsByStart(calls: readonly PhoneCall[], defaultStart: number): PhoneCall[] {
  const getStartTime = (call: PhoneCall) => call.startTime?.getTime() ?? defaultStart
  return calls.toSorted((one, other) => Math.sign(getStartTime(one) - getStartTime(other)) || 0)
}
