// Updates the call list after events of SIP sessions.
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { clearLastClick } from '@/core/page/accidental-clicks'
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'
import { getCall, getCalls, removeCall, selectNextInvitationAfter, updateCall } from '../calls/call-list'
import { isSoftphoneCall, isUnansweredOutbound } from '../calls/call-rules'
import { getContactFullName } from '../calls/caller-contact'
import { rememberCanceledInvitation } from '../calls/canceled-invitations'
import type { SipCall, SipSessionState } from '../sip/sip-call'
import { getSipClient } from '../sip/sip-state'
import { activateOrHoldAnsweredCall } from './actions/holding'
import { showCallFailedError } from './actions/messages'

const logger = createUserLogger('Webphone')

export function handleSipSessionState(session: SipCall, state: SipSessionState): void {
  const { callUuid, direction } = session
  const call = getCall(callUuid)
  if (!call) {
    if (state === 'Established') endUnlistedCall(session)
    return
  }
  switch (state) {
    case 'Initial':
      break
    case 'Establishing':
      updateCall(
        callUuid,
        direction === 'outbound' ? { status: CallStatus.CONNECTING } : getCallerFields(call, session),
      )
      break
    case 'Established':
      updateCall(callUuid, {
        status: CallStatus.CONNECTED,
        startTime: call.startTime ?? new Date(),
        answeredAt: new Date(),
        isAwaitingMedia: session.isAwaitingMedia,
      })
      selectNextInvitationAfter(callUuid)
      if (direction === 'outbound') void activateOrHoldAnsweredCall(callUuid)
      break
    // The user has hung up. The call is removed without waiting for the PBX, so that it doesn't block the next call.
    case 'Terminating':
    case 'Terminated':
      // A call that was answered on the desk phone continues there.
      if (!isSoftphoneCall(call)) break
      // The PBX also ends a call that the user has transferred or parked.
      if (!session.wasEndedHere && !call.isTransferred) clearLastClick()
      if (direction === 'inbound' && !session.wasEndedHere) rememberCanceledInvitation(call)
      removeCall(callUuid)
      if (direction === 'outbound' && isCallUnanswered(call.status) && !session.wasEndedHere) {
        showCallFailedError(call)
      }
      break
  }
}

/** Called when the remote party rings, and when the audio is connected or interrupted. */
export function handleCallProgress({ callUuid, hasEarlyMedia, isAwaitingMedia }: SipCall): void {
  const status = getCall(callUuid)?.status
  if (status === CallStatus.CONNECTED) updateCall(callUuid, { isAwaitingMedia })
  else if (status === CallStatus.CONNECTING || status === CallStatus.RINGING) {
    updateCall(callUuid, { status: CallStatus.RINGING, hasEarlyMedia })
  }
}

/** Removes the calls of a client that was replaced, and reports unanswered outbound calls as failed. */
export function removeCallsOfReplacedClient(): void {
  for (const call of removeCallsWithoutSipSession()) {
    if (isUnansweredOutbound(call)) showCallFailedError(call)
  }
}

/** Removes the softphone calls that the SIP client doesn't know, and returns them. */
export function removeCallsWithoutSipSession(): PhoneCall[] {
  const client = getSipClient()
  const lost = [...getCalls().values()].filter(
    call => isSoftphoneCall(call) && !client?.getCall(call.callUuid),
  )
  for (const { callUuid } of lost) {
    logger.warn('Cleaning up stale softphone call after SIP reconnect - no SIP session found', { callUuid })
    removeCall(callUuid)
  }
  return lost
}

/** Returns the name and number of the caller, preferably from the contact and otherwise from the PBX. */
function getCallerFields({ contactInfo, name, number }: PhoneCall, session: SipCall): Partial<PhoneCall> {
  const { remoteParty } = session
  return {
    status: CallStatus.RINGING,
    number: contactInfo?.phone_number || remoteParty.number || number,
    name: contactInfo
      ? getContactFullName(contactInfo) || name || remoteParty.name
      : remoteParty.name || name,
  }
}

/** Ends a call that isn't in the list, because the user could neither see nor end it. */
function endUnlistedCall(session: SipCall): void {
  const { callUuid, direction } = session
  logger.warn('Ending call that connected without a callList entry', { callUuid, direction })
  telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.OrphanedCallCleanup, {
    layer: `untracked_${direction}_connected`,
    callSource: 'softphone',
    callStatus: CallStatus.CONNECTED,
  })
  session.end()
}
