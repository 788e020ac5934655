// Rules about the calls that the main window reports.
import type { PhoneCall } from '../bridge/calls'
import type { QueuedText } from '../bridge/queued-text'

const hasEnded = ({ status }: PhoneCall) => status === 'ENDED' || status === 'ENDING_CALL'

/** Returns whether quitting would end a call. Calls on a desk phone continue without the app. */
export function hasLiveSoftphoneCall(calls: PhoneCall[]): boolean {
  return calls.some(call => call.callSource === 'softphone' && !call.isExample && !hasEnded(call))
}

/** Returns whether the popup must appear: for inbound calls, retrieved parked calls or texts. */
export function hasPopupContent(calls: PhoneCall[], texts: QueuedText[]): boolean {
  const isShown = (call: PhoneCall) => !hasEnded(call) && (call.direction === 'inbound' || call.isUnparked)
  return texts.length > 0 || calls.some(isShown)
}

/**
 * Returns whether an open popup must stay open: the user has dialed a call and put it on hold. The popup doesn't appear
 * for such a call, because the user may have pressed "Hold" in the main window.
 */
export function hasCallOnHold(calls: PhoneCall[]): boolean {
  return calls.some(call => call.isOnHold && !hasEnded(call))
}
