// What the popup asks of a call. The shell passes it on to the main window, which has the calls.
import { getBridge } from '@/core/platform/platform'
import type { NoticeValues, PageNotice } from '../../../bridge/all-messages'

const popupCallActions = {
  /** Brings the main window forward, and then tells it the notice, if one is named. */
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
  /** Takes a call off the list that nobody is on any more. */
  dismissCall: createSender('popup-dismiss-call'),
}

export function usePopupCallActions() {
  return popupCallActions
}

/** A browser has one window. */
export async function isMainWindowFocused(): Promise<boolean> {
  return (await getBridge()?.invoke('get-main-is-focused')) ?? true
}

function createSender<Name extends PageNotice>(name: Name): (...values: NoticeValues<Name>) => void {
  return (...values) => getBridge()?.send(name, ...values)
}
