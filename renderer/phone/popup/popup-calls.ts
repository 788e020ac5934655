import { isCallUnanswered, isEndedCallStatus } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'

/**
 * Returns whether a call belongs to the popup: an inbound call, one retrieved from a parking lot, or one on hold. During
 * "Do not disturb", it must be answered. Ended calls are included, so that their end is announced to screen readers.
 */
export function isCallAnnouncedInPopup(call: PhoneCall, isDoNotDisturb: boolean): boolean {
  if (isDoNotDisturb && isCallUnanswered(call.status)) return false
  return call.direction === 'inbound' || call.isUnparked === true || call.isOnHold
}

export function isCallShownInPopup(call: PhoneCall, isDoNotDisturb: boolean): boolean {
  return isCallAnnouncedInPopup(call, isDoNotDisturb) && !isEndedCallStatus(call.status)
}
