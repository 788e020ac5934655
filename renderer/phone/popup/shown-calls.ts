import { isCallUnanswered, isEndedCallStatus } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'

/** Calls that came in, while nobody is to disturb only answered ones, and calls fetched from a parking lot. */
export function isPopupCall(call: PhoneCall, isUndisturbed: boolean): boolean {
  if (isUndisturbed && isCallUnanswered(call.status)) return false
  return call.direction === 'inbound' || call.isUnparked === true
}

export function isShownInPopup(call: PhoneCall, isUndisturbed: boolean): boolean {
  return isPopupCall(call, isUndisturbed) && !isEndedCallStatus(call.status)
}
