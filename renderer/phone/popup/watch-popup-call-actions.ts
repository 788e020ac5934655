// Runs the actions that the user selects in the popup window of the desktop app. They run here in the main window,
// which owns the calls.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { setShellMessageListener } from '@/core/desktop/shell-link'
import { getCall, getConference } from '@/telephony/calls/call-list'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { isCallShownInPopup } from './popup-calls'

/** Watches for actions selected in the popup window. Returns a function that stops watching. */
export function watchPopupCallActions(): () => void {
  const parkAndAnswer = (target = '', callUuid?: string) =>
    phoneActions.answerCallWithParkCurrent(target, callUuid)
  const unsubscribers = [
    setShellMessageListener('popup-answer-call', phoneActions.answerCall, 'Failed to answer call via IPC'),
    setShellMessageListener(
      'popup-answer-call-with-end',
      phoneActions.answerCallWithEndCurrent,
      'Failed to answer call with end via IPC',
    ),
    setShellMessageListener(
      'popup-answer-call-with-hold',
      phoneActions.answerCallWithHoldCurrent,
      'Failed to answer call with hold via IPC',
    ),
    setShellMessageListener(
      'popup-answer-call-with-park',
      parkAndAnswer,
      'Failed to answer call with park via IPC',
    ),
    setShellMessageListener('popup-park-call', parkAndAnswer, 'Failed to answer call with park via IPC'),
    setShellMessageListener(
      'popup-reject-call',
      async callUuid => {
        await phoneActions.rejectCall(callUuid)
        telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.InviteRejectedClick)
      },
      'Error rejecting phone call',
    ),
    setShellMessageListener(
      'popup-hold-call',
      (callUuid = '') => phoneActions.holdCall(callUuid, true),
      'Error holding call',
    ),
    setShellMessageListener(
      'popup-resume-call',
      (callUuid = '') => phoneActions.holdCall(callUuid, false),
      'Error resuming call',
    ),
    setShellMessageListener('popup-end-call', (callUuid = '') => endCall(callUuid), 'Error ending call'),
    setShellMessageListener(
      'popup-switch-call',
      (callUuid = '') => phoneActions.switchCall(callUuid),
      'Error switching call',
    ),
    // Sent when the app is about to quit.
    setShellMessageListener(
      'end-all-softphone-calls',
      phoneActions.endAllSoftphoneCalls,
      'Error ending all softphone calls',
    ),
  ]
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe()
  }
}

/**
 * Ends a call. If the popup shows no other call of its conference, ends the whole conference. Otherwise the user would
 * stay connected with a person whom the popup doesn't show.
 */
function endCall(callUuid: string): Promise<void> {
  const isOtherCallShown = getConference()?.callUuids.some(otherUuid => {
    const other = otherUuid === callUuid ? undefined : getCall(otherUuid)
    return other && isCallShownInPopup(other, false)
  })
  return isOtherCallShown ? phoneActions.endCall(callUuid) : phoneActions.hangUp(callUuid)
}
