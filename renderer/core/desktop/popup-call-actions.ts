// Call actions in the popup. The shell forwards them to the main window, which handles the calls.
import { getShellBridge } from '@/core/platform/platform'
import type { MessageToShellName, MessageToShellValues } from '../../../bridge/all-messages'

const popupCallActions = {
  /** Focuses the main window, and then sends it a message if one is given. */
  focusMainWindow: createSender('focus-main-window'),
  isMainWindowFocused,
  answerPhoneCall: createSender('popup-answer-call'),
  rejectPhoneCall: createSender('popup-reject-call'),
  answerCallWithEnd: createSender('popup-answer-call-with-end'),
  answerCallWithHold: createSender('popup-answer-call-with-hold'),
  answerCallWithParkCurrent: createSender('popup-answer-call-with-park'),
  parkCall: createSender('popup-park-call'),
  holdCall: createSender('popup-hold-call'),
  resumeCall: createSender('popup-resume-call'),
  endCall: createSender('popup-end-call'),
  switchCall: createSender('popup-switch-call'),
  /** Removes an ended call from the list in the popup. */
  dismissCall: createSender('popup-dismiss-call'),
}

export function usePopupCallActions() {
  return popupCallActions
}

/** Returns whether the main window has the focus. Always true in a browser, which has no popup. */
export async function isMainWindowFocused(): Promise<boolean> {
  return (await getShellBridge()?.invoke('get-main-is-focused')) ?? true
}

function createSender<Name extends MessageToShellName>(
  name: Name,
): (...values: MessageToShellValues<Name>) => void {
  return (...values) => getShellBridge()?.send(name, ...values)
}
