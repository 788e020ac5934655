// What the calls that the main window lists mean to the shell.
import type { PhoneCall } from '../bridge/calls'
import type { QueuedText } from '../bridge/queued-text'

const isOver = ({ status }: PhoneCall) => status === 'ENDED' || status === 'ENDING_CALL'

/** Quitting would cut these off; a desk phone goes on by itself. */
export function hasLiveSoftphoneCall(calls: PhoneCall[]): boolean {
  return calls.some(call => call.callSource === 'softphone' && !call.isExample && !isOver(call))
}

/** The popup shows who calls, calls fetched back from a parking lot, and texts; not what one dials oneself. */
export function needsPopup(calls: PhoneCall[], texts: QueuedText[]): boolean {
  const isShown = (call: PhoneCall) => !isOver(call) && (call.direction === 'inbound' || call.isUnparked)
  return texts.length > 0 || calls.some(isShown)
}
