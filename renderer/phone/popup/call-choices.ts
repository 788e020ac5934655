// What can be done with a call of the popup, beside the others that the user has. The choices are carried out in the
// main window, which follows the same rules when it asks itself.
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import { isInConversation, isSoftphoneCall } from '@/telephony/calls/call-rules'
import type { PhoneCall } from '../../../bridge/calls'

export type CallChoice =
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

const MOST_OTHERS = 1

/** In the order in which they are offered. `isPhoneReady`: the main window can steer calls. */
export function listCallChoices(
  call: PhoneCall,
  calls: readonly PhoneCall[],
  isPhoneReady: boolean,
): CallChoice[] {
  if (!isSoftphoneCall(call)) return ['dismiss']
  // Whoever talks on the desk phone steers that call there: nothing here would hold or end it.
  const others = calls.filter(other => isSoftphoneCall(other) && other.callUuid !== call.callUuid)
  const isTalking = others.some(isInConversation)
  if (call.status === CallStatus.CONNECTED) {
    if (!isPhoneReady) return ['end']
    if (!call.isOnHold) return ['hold', 'end']
    return [isTalking ? 'switch' : 'resume', 'end']
  }
  // The user fetches it from a parking lot.
  if (call.direction === 'outbound') return ['end']
  if (!isPhoneReady) return []
  const hasHeld = others.some(other => other.isOnHold)
  const keeping: CallChoice[] =
    (isTalking || hasHeld) && others.length <= MOST_OTHERS ? ['holdAndAccept', 'parkAndAccept'] : []
  if (isTalking) return ['endAndAccept', 'reject', ...keeping]
  const canAccept = hasHeld || others.every(other => isCallUnanswered(other.status))
  return canAccept ? ['accept', 'reject', ...keeping] : []
}

/** A call is answered, or refused, once. */
export function isAboutAnswering(choice: CallChoice): boolean {
  return choice === 'reject' || choice === 'accept' || choice.endsWith('AndAccept')
}
