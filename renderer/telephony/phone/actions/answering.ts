import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus } from '@/core/settings/call-status'
import { appI18n } from '@/core/texts/app-i18n'
import {
  getCall,
  getCalls,
  getPendingInvitation,
  passOverInvitation,
  removeCall,
  setActiveCall,
} from '../../calls/call-list'
import {
  getCallLabel,
  hasEnded,
  isInConversation,
  isSoftphoneCall,
  isUnansweredInbound,
} from '../../calls/call-rules'
import { getSipClient } from '../../sip/sip-state'
import { endCall } from './calling'
import { findConversations, holdOthers } from './holding'
import { notify, say } from './notices'
import { parkCall } from './transfers'

// Each of these means the call that the user is asked about, unless another is named.

const logger = createUserLogger('Webphone')

/** Whoever is on the line is put on hold first. */
export async function answerCall(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  await answer(callUuid)
}

export async function answerCallWithHoldCurrent(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  const [current] = findConversations()
  await answer(callUuid)
  if (current && getCall(current.callUuid)?.isOnHold) {
    notify('Success', { operation: 'call_held', context: getCallLabel(current) })
  }
}

export async function answerCallWithEndCurrent(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  const current = [...getCalls().values()].filter(
    call =>
      isSoftphoneCall(call) &&
      // A number that still rings is given up too.
      (isInConversation(call) || (call.direction === 'outbound' && call.status !== CallStatus.CONNECTED)),
  )
  for (const call of current) {
    await endCall(call.callUuid)
    const left = getCall(call.callUuid)
    if (!left || hasEnded(left)) notify('Error', { operation: 'call_ended', context: getCallLabel(call) })
  }
  await answer(callUuid)
}

export async function answerCallWithParkCurrent(
  parkTarget: string,
  callUuid = getPendingInvitation()?.callUuid,
): Promise<void> {
  const [current] = findConversations()
  const isParked = current !== undefined && (await parkCall(current.callUuid, parkTarget))
  // The PBX takes a parked call away in a moment; one that it refused is held.
  await answer(callUuid, isParked ? [current.callUuid] : [])
}

export async function rejectCall(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  const call = callUuid ? getCall(callUuid) : undefined
  if (!call) return
  const session = getSipClient()?.getCall(call.callUuid)
  if (!isUnansweredInbound(call)) passOverInvitation(call.callUuid)
  else if (!session && !isSoftphoneCall(call)) {
    logger.warn('Cannot reject desk phone call via SIP - no SIP session', { callUuid })
  } else {
    const wasAskedAbout = getPendingInvitation()?.callUuid === callUuid
    await session?.reject()
    removeCall(call.callUuid)
    if (wasAskedAbout) notify('Error', { operation: 'call_declined', context: getCallLabel(call) })
  }
}

export async function rejectCallWithBusy(callUuid = getPendingInvitation()?.callUuid): Promise<void> {
  const call = callUuid ? getCall(callUuid) : undefined
  if (!callUuid || (call && !isSoftphoneCall(call))) return
  if (call && !isUnansweredInbound(call)) passOverInvitation(callUuid)
  else {
    await getSipClient()?.getCall(callUuid)?.reject('busy')
    removeCall(callUuid)
  }
}

async function answer(callUuid: string | undefined, leaving: string[] = []): Promise<void> {
  const session = callUuid ? getSipClient()?.getCall(callUuid) : undefined
  if (!callUuid || !session) {
    logger.warn('Cannot answer a call without SIP session', { callUuid })
    return
  }
  if (!(await holdOthers([callUuid, ...leaving]))) return
  try {
    if (!(await session.answer())) return
    setActiveCall(callUuid)
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.InviteAnswered)
  } catch (error) {
    logger.error('Failed to answer call', error, { callUuid })
    say(appI18n.t('callAnnouncements.answerFailed'))
  }
}
