import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { isEmergencyNumber } from '@/core/formats/phone-numbers'
import { createUserLogger } from '@/core/session/use-logger'
import { appI18n } from '@/core/texts/app-i18n'
import { getCurrentCallOrConference } from '@/telephony/calls/call-or-conference'
import {
  getCall,
  getCalls,
  getOtherCaller,
  getPendingInvitation,
  removeCall,
  selectNextInvitationAfter,
  setCurrentCall,
} from '../../calls/call-list'
import {
  hasCallEnded,
  isConnectedNotOnHold,
  isSoftphoneCall,
  isUnansweredInbound,
  isUnansweredOutbound,
} from '../../calls/call-rules'
import { addDismissedCall } from '../../calls/dismissed-calls'
import { sendToOtherTabs } from '../../calls/other-tabs'
import type { SipCall } from '../../sip/sip-call'
import { getSipClient } from '../../sip/sip-state'
import { endCall } from './calling'
import { holdAllOtherCallsOrNone, holdOtherCalls, resumeCalls, showHeldCallsToast } from './holding'
import { emitCallToastEvent, getCallLabel, showCallError } from './messages'
import { parkCall } from './transfers'

// Actions for incoming calls. Without a `callUuid`, they apply to the pending invitation.

const logger = createUserLogger('Webphone')

/** Puts the current call on hold and answers this one. */
export async function answerCall(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  await answer(callUuid)
}

/** Answers this call, puts the current one on hold, and shows a toast that names the held call. */
export async function answerCallWithHoldCurrent(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  const current = getCurrentCallOrConference()?.calls.filter(isConnectedNotOnHold) ?? []
  await answer(callUuid)
  showHeldCallsToast(current.map(call => call.callUuid))
}

export async function answerCallWithEndCurrent(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  // If the conversation has just ended, a call on hold has taken its place.
  const current =
    getCurrentCallOrConference()?.calls.filter(call => call.callUuid !== callUuid && !call.isOnHold) ?? []
  const endingCalls = current.map(call => call.callUuid)
  // The current call ends last: the next caller may hang up while the user answers.
  if (!(await answer(callUuid, endingCalls))) return
  for (const call of current) {
    await endCall(call.callUuid)
    const remainingCall = getCall(call.callUuid)
    if (!remainingCall || hasCallEnded(remainingCall))
      emitCallToastEvent('Error', { operation: 'call_ended', context: getCallLabel(call) })
  }
}

export async function answerCallWithParkCurrent(
  parkTarget: string,
  callUuid = getPendingInvitation()?.callUuid,
): Promise<void> {
  if (!callUuid || !(await prepareAnswer(callUuid))) return
  const parked = getOtherCaller(callUuid)?.callUuid
  const isParked = parked !== undefined && (await parkCall(parked, parkTarget))
  // The PBX ends a parked call shortly. If it has rejected the parking, the call is put on hold.
  await answer(callUuid, isParked ? [parked] : [])
}

export async function rejectCall(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  const call = callUuid ? getCall(callUuid) : undefined
  if (!call) return
  const session = getSipClient()?.getCall(call.callUuid)
  if (!isUnansweredInbound(call)) selectNextInvitationAfter(call.callUuid)
  else if (!session && !isSoftphoneCall(call)) {
    logger.warn('Cannot reject desk phone call via SIP - no SIP session', { callUuid })
  } else {
    const wasPendingInvitation = getPendingInvitation()?.callUuid === callUuid
    sendToOtherTabs('reject', { callUuid: call.callUuid })
    await rejectAndRemove(call.callUuid)
    if (wasPendingInvitation)
      emitCallToastEvent('Error', { operation: 'call_declined', context: getCallLabel(call) })
  }
}

export async function rejectCallWithBusy(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  const call = callUuid ? getCall(callUuid) : undefined
  if (!callUuid || (call && !isSoftphoneCall(call))) return
  if (call && !isUnansweredInbound(call)) selectNextInvitationAfter(callUuid)
  else {
    sendToOtherTabs('reject', { callUuid, reason: 'busy' })
    await rejectAndRemove(callUuid, 'busy')
  }
}

/** Rejects a call that the user has rejected in another tab. It rings in all tabs. */
export async function rejectCallRejectedInOtherTab(callUuid: string, reason?: 'busy'): Promise<void> {
  const call = getCall(callUuid)
  if (call && isUnansweredInbound(call)) await rejectAndRemove(callUuid, reason)
}

async function rejectAndRemove(callUuid: string, reason?: 'busy'): Promise<void> {
  addDismissedCall(callUuid)
  await getSipClient()?.getCall(callUuid)?.reject(reason)
  removeCall(callUuid)
}

/**
 * Opens the microphone before the current call is parked, because the next one can't be answered without it. Returns
 * whether the next caller is still waiting and can be answered.
 */
async function prepareAnswer(callUuid: string): Promise<boolean> {
  const session = findRingingSession(callUuid)
  if (!session) return false
  try {
    await session.openMicrophone()
  } catch (error) {
    reportAnswerFailure(session.callUuid, error)
    return false
  }
  return findRingingSession(callUuid) !== undefined
}

/**
 * Returns the session of a caller who is still waiting. If they have just hung up, the current call must not be parked
 * or put on hold.
 */
function findRingingSession(callUuid = ''): SipCall | undefined {
  const call = getCall(callUuid)
  const session = call && isUnansweredInbound(call) ? getSipClient()?.getCall(callUuid) : undefined
  if (!session) logger.warn('Cannot answer a call that is not ringing on the softphone', { callUuid })
  return session
}

function reportAnswerFailure(callUuid: string, error: unknown): void {
  logger.error('Failed to answer call', error, { callUuid })
  showCallError(appI18n.t('callAnnouncements.answerFailed'))
}

/** Answers a call and puts the others on hold, except `endingCalls`. Resolves to whether the call is connected. */
async function answer(callUuid: string | undefined, endingCalls: string[] = []): Promise<boolean> {
  const session = findRingingSession(callUuid)
  if (!callUuid || !session) return false
  const excludedCalls = [callUuid, ...endingCalls]
  const others = await holdAllOtherCallsOrNone(excludedCalls)
  if (!others) return false
  try {
    if (await session.answer()) {
      setCurrentCall(callUuid)
      endUnansweredOutboundCalls()
      // A party that the user was calling may have answered at the same time.
      void holdOtherCalls(excludedCalls)
      telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.InviteAnswered)
      return true
    }
    if (session.hasEnded) await resumeCalls(others)
  } catch (error) {
    reportAnswerFailure(callUuid, error)
    await resumeCalls(others)
  }
  return false
}

/**
 * Ends the outbound calls that the remote party has not answered yet. A remote party who answered later would only hear
 * hold music. Emergency calls continue. Calls that the user retrieves from a parking lot continue too, because the PBX
 * may already be connecting the parked caller.
 */
function endUnansweredOutboundCalls(): void {
  for (const call of getCalls().values()) {
    const isStaying = call.isUnparked || isEmergencyNumber(call.number)
    if (isSoftphoneCall(call) && isUnansweredOutbound(call) && !isStaying) void endCall(call.callUuid)
  }
}
