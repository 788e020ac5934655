// Rejects unwanted incoming calls, for example during "Do not disturb". The phone rejects most of them before they
// are listed. This handles calls that arrived before the setting was changed, or that waited behind another call.
import { atom, getDefaultStore } from 'jotai'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { doNotDisturbEndAtom, isBeforeDoNotDisturbEnd } from '@/core/settings/do-not-disturb'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { ownAgentStatusAtom } from '@/telephony/agent-queue/agent-status'
import { QueueStatus } from '@/telephony/agent-queue/queue-status'
import { currentCallAtom, pendingInvitationAtom } from '@/telephony/calls/call-list'
import { phoneActions } from '@/telephony/phone/phone-actions'

type AutoRejectReason = 'doNotDisturb' | 'busy' | null

interface PhoneSituation {
  hasPendingInvitation: boolean
  doNotDisturb: boolean
  respondWithBusy: boolean
  hasActiveCall: boolean
  isInQueue: boolean
}

const store = getDefaultStore()

/** Why the pending incoming call is rejected automatically. Null if it is not, or if no call is pending. */
export const pendingCallAutoRejectReasonAtom = atom((get): AutoRejectReason => {
  const invitation = get(pendingInvitationAtom)
  const activeCall = get(currentCallAtom)
  return getAutoRejectReason({
    hasPendingInvitation: invitation !== undefined,
    doNotDisturb: isBeforeDoNotDisturbEnd(get(doNotDisturbEndAtom)),
    respondWithBusy: get(appSettingsAtom).webPhone.hasCallWaiting,
    // A call that was just answered is both the current call and the invitation for a moment.
    hasActiveCall: activeCall !== undefined && activeCall.callUuid !== invitation?.callUuid,
    isInQueue: get(ownAgentStatusAtom).current === QueueStatus.InQueue,
  })
})

export function getAutoRejectReason(situation: PhoneSituation): AutoRejectReason {
  const { hasPendingInvitation, doNotDisturb, respondWithBusy, hasActiveCall, isInQueue } = situation
  if (!hasPendingInvitation) return null
  if (doNotDisturb) return 'doNotDisturb'
  return respondWithBusy && hasActiveCall && !isInQueue ? 'busy' : null
}

/** Watches the incoming calls and rejects unwanted ones. Returns a function that stops watching. */
export function watchCallsToReject(): () => void {
  let rejected: string | undefined
  const check = () => {
    const callUuid = store.get(pendingInvitationAtom)?.callUuid
    const reason = store.get(pendingCallAutoRejectReasonAtom)
    // The PBX may offer the same call again.
    if (!reason) rejected = undefined
    if (!reason || callUuid === rejected) return
    rejected = callUuid
    const { InviteRejectedDND, InviteRejectedBusy } = WebPhoneAnalyticsEvent
    if (reason === 'busy') void phoneActions.rejectCallWithBusy(callUuid)
    else void phoneActions.rejectCall(callUuid)
    telemetry.track(AnalyticsNamespace.WEB_PHONE, reason === 'busy' ? InviteRejectedBusy : InviteRejectedDND)
  }
  check()
  const unsubscribers = [pendingInvitationAtom, pendingCallAutoRejectReasonAtom].map(watchedAtom =>
    store.sub(watchedAtom, check),
  )
  return () => {
    for (const unsubscribe of unsubscribers) unsubscribe()
  }
}
