// Determines the actions for a call in the popup, depending on the other calls. They run in the main window, whose
// incoming call dialog has the same rules.
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import { isConnectedNotOnHold, isSoftphoneCall } from '@/telephony/calls/call-rules'
import type { PhoneCall } from '../../../bridge/calls'

export type PopupCallAction =
  | 'accept'
  | 'reject'
  | 'endAndAccept'
  | 'holdAndAccept'
  | 'parkAndAccept'
  | 'switch'
  | 'resume'
  | 'hold'
  | 'end'
  | 'dismiss'

const MAX_OTHER_CALLS = 1

/** Returns the actions in display order. `isPhoneReady` means that the main window can control calls. */
export function getPopupCallActions(
  call: PhoneCall,
  calls: readonly PhoneCall[],
  isPhoneReady: boolean,
): PopupCallAction[] {
  if (!isSoftphoneCall(call)) return ['dismiss']
  // Calls on the desk phone are controlled there. They can't be held or ended here.
  const others = calls.filter(otherCall => isSoftphoneCall(otherCall) && otherCall.callUuid !== call.callUuid)
  const isTalking = others.some(isConnectedNotOnHold)
  if (call.status === CallStatus.CONNECTED) {
    if (!isPhoneReady) return ['end']
    if (!call.isOnHold) return ['hold', 'end']
    return [isTalking ? 'switch' : 'resume', 'end']
  }
  // An outbound call in the popup is one that the user is retrieving from a parking lot.
  if (call.direction === 'outbound') return ['end']
  if (!isPhoneReady) return []
  const hasCallOnHold = others.some(otherCall => otherCall.isOnHold)
  const holdOrParkActions: PopupCallAction[] =
    (isTalking || hasCallOnHold) && others.length <= MAX_OTHER_CALLS ? ['holdAndAccept', 'parkAndAccept'] : []
  if (isTalking) return ['endAndAccept', 'reject', ...holdOrParkActions]
  const canAccept = hasCallOnHold || others.every(otherCall => isCallUnanswered(otherCall.status))
  return canAccept ? ['accept', 'reject', ...holdOrParkActions] : []
}

/** Returns whether the action answers or rejects the call, which must happen only once. */
export function isAnswerOrRejectAction(action: PopupCallAction): boolean {
  return action === 'reject' || action === 'accept' || action.endsWith('AndAccept')
}
