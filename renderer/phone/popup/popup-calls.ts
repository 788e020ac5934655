import { isCallUnanswered, isEndedCallStatus } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'

/**
 * Returns whether the popup shows this call: an inbound call, or one retrieved from a parking lot. Unanswered calls
 * are hidden during "Do not disturb".
 */
export function isCallForPopup(call: PhoneCall, isDoNotDisturb: boolean): boolean {
  if (isDoNotDisturb && isCallUnanswered(call.status)) return false
  return call.direction === 'inbound' || call.isUnparked === true
}

export function isCallShownInPopup(call: PhoneCall, isDoNotDisturb: boolean): boolean {
  return isCallForPopup(call, isDoNotDisturb) && !isEndedCallStatus(call.status)
}
