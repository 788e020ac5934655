// The popup of the desktop app has no calls of its own: what is chosen there is done here, in the main window.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { hearShell } from '@/core/desktop/shell-link'
import { phoneActions } from '@/telephony/phone/phone-actions'

/** The result ends it. */
export function hearPopupChoices(): () => void {
  const parkAndAnswer = (target = '', callUuid?: string) =>
    phoneActions.answerCallWithParkCurrent(target, callUuid)
  const endings = [
    hearShell('popup-answer-call', phoneActions.answerCall),
    hearShell('popup-answer-call-with-end', phoneActions.answerCallWithEndCurrent),
    hearShell('popup-answer-call-with-hold', phoneActions.answerCallWithHoldCurrent),
    hearShell('popup-answer-call-with-park', parkAndAnswer),
    hearShell('popup-park-call', parkAndAnswer),
    hearShell('popup-reject-call', async callUuid => {
      await phoneActions.rejectCall(callUuid)
      telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.InviteRejectedClick)
    }),
    hearShell('popup-hold-call', (callUuid = '') => phoneActions.holdCall(callUuid, true)),
    hearShell('popup-resume-call', (callUuid = '') => phoneActions.holdCall(callUuid, false)),
    hearShell('popup-end-call', (callUuid = '') => phoneActions.endCall(callUuid)),
    hearShell('popup-switch-call', (callUuid = '') => phoneActions.switchCall(callUuid)),
    // The app is about to end.
    hearShell('end-all-softphone-calls', phoneActions.endAllSoftphoneCalls),
  ]
  return () => {
    for (const end of endings) end()
  }
}
