import { type callActionNames, getCallActions } from '@/telephony/calls/call-actions'
import type { PhoneCall } from '../../../bridge/calls'

export type PopupCallAction = keyof typeof callActionNames.popup

const DISPLAY_ORDER: PopupCallAction[] = [
  'accept',
  'endAndAccept',
  'reject',
  'holdAndAccept',
  'parkAndAccept',
  'hold',
  'resume',
  'switch',
  'end',
  'dismiss',
]

/** Returns the actions in display order. `isPhoneReady` means that the main window can control calls. */
export function getPopupCallActions(
  call: PhoneCall,
  calls: readonly PhoneCall[],
  isPhoneReady: boolean,
): PopupCallAction[] {
  // The popup doesn't know the conference, but several active calls count as one.
  const actions = getCallActions(call, calls, [])
  return DISPLAY_ORDER.filter(action => actions.includes(action)).filter(
    action => isPhoneReady || action === 'end' || action === 'dismiss',
  )
}

/** Returns whether the action answers or rejects the call, which must happen only once. */
export function isAnswerOrRejectAction(action: PopupCallAction): boolean {
  return action === 'reject' || action === 'accept' || action.endsWith('AndAccept')
}
