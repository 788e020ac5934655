// Runs the actions that the user selects in the popup window of the desktop app. They run here in the main window,
// which owns the calls.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { watchShellMessage } from '@/core/desktop/shell-link'
import { phoneActions } from '@/telephony/phone/phone-actions'

/** Watches for actions selected in the popup window. Returns a function that stops watching. */
export function watchPopupCallActions(): () => void {
  const parkAndAnswer = (target = '', callUuid?: string) =>
    phoneActions.answerCallWithParkCurrent(target, callUuid)
  const unsubscribers = [
    watchShellMessage('popup-answer-call', phoneActions.answerCall, 'Failed to answer call via IPC'),
    watchShellMessage(
      'popup-answer-call-with-end',
      phoneActions.answerCallWithEndCurrent,
      'Failed to answer call with end via IPC',
    ),
    watchShellMessage(
      'popup-answer-call-with-hold',
      phoneActions.answerCallWithHoldCurrent,
      'Failed to answer call with hold via IPC',
    ),
    watchShellMessage(
      'popup-answer-call-with-park',
      parkAndAnswer,
      'Failed to answer call with park via IPC',
    ),
    watchShellMessage('popup-park-call', parkAndAnswer, 'Failed to answer call with park via IPC'),
    watchShellMessage(
      'popup-reject-call',
      async callUuid => {
        await phoneActions.rejectCall(callUuid)
        telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.InviteRejectedClick)
      },
      'Error rejecting phone call',
    ),
    watchShellMessage(
      'popup-hold-call',
      (callUuid = '') => phoneActions.holdCall(callUuid, true),
      'Error holding call',
    ),
    watchShellMessage(
      'popup-resume-call',
      (callUuid = '') => phoneActions.holdCall(callUuid, false),
      'Error resuming call',
    ),
    watchShellMessage(
      'popup-end-call',
      (callUuid = '') => phoneActions.hangUp(callUuid),
      'Error ending call',
    ),
    watchShellMessage(
      'popup-switch-call',
      (callUuid = '') => phoneActions.switchCall(callUuid),
      'Error switching call',
    ),
    // Sent when the app is about to quit.
    watchShellMessage(
      'end-all-softphone-calls',
      phoneActions.endAllSoftphoneCalls,
      'Error ending all softphone calls',
    ),
  ]
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe()
  }
}
