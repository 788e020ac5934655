import { isCallUnanswered, isEndedCallStatus } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../shell/bridge/contract'

/** Calls that came in, or that were fetched from a parking spot; while nobody is to disturb, only answered ones. */
export function isShownInPopup(call: PhoneCall, isUndisturbed: boolean): boolean {
  const isFromOutside = call.direction === 'inbound' || call.isUnparked === true
  return isFromOutside && !isEndedCallStatus(call.status) && !(isUndisturbed && isCallUnanswered(call.status))
}
