import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { formatPhoneNumber, isEmergencyNumber, toDialableNumber } from '@/core/formats/phone-numbers'
import { createUserLogger } from '@/core/session/use-logger'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { CallStatus } from '@/core/settings/call-status'
import { type DialTarget, storeRecentlyDialedCall } from '@/telephony/recent-calls/recently-dialed-calls'
import { getCall, getCalls, removeCall, setCurrentCall, updateCall, upsertCall } from '../../calls/call-list'
import { hasCallEnded, isSoftphoneCall, isUnansweredOutbound } from '../../calls/call-rules'
import { addDismissedCall } from '../../calls/dismissed-calls'
import { getSipClient } from '../../sip/sip-state'
import { removeExampleCall } from '../window-state'
import { holdAllOtherCallsOrNone, holdOtherCalls } from './holding'
import { emitCallToastEvent, getEmergencyAdvice, showCallFailedError } from './messages'
import { findLineName, findLineOrLotName, isTrackedParkingLot } from './names'

const logger = createUserLogger('Webphone')

/**
 * Calls a number, or retrieves the call from the parking lot with this number. Resolves to false if the call can't be
 * started. `callerId` is the number that the remote party sees, except for emergency services: the PBX sends them the
 * number of the user's location.
 */
export async function startCall(target: DialTarget, callerId?: string): Promise<boolean> {
  const enteredNumber = typeof target === 'string' ? target : target.contactNumber.number
  const number = toDialableNumber(enteredNumber)
  if (!getSipClient()?.isConnected()) {
    logger.warn('Cannot start call - SIP client not connected')
    const message = getEmergencyAdvice(number)
    emitCallToastEvent('Error', { operation: 'call_unavailable', ...(message && { message }) })
    return false
  }
  if (!number) {
    logger.warn('Cannot start call - no dialable target')
    emitCallToastEvent('Error', {
      operation: 'call_target_undialable',
      context: { target: formatPhoneNumber(enteredNumber) },
    })
    return false
  }
  const isEmergency = isEmergencyNumber(number)
  const isUnparked = isTrackedParkingLot(number)
  // An emergency call doesn't wait for the other calls: the PBX or another tab may not respond.
  if (isEmergency) void holdOtherCalls()
  else if (!(await holdAllOtherCallsOrNone())) return false
  // A double click must not start two calls.
  if (hasUnansweredCallTo(number)) return true
  const contactName = typeof target === 'string' ? null : target.contact.name
  const name = findLineOrLotName(number) || contactName || null
  const callUuid = crypto.randomUUID()
  // The call must be in the list before its first event.
  upsertCall({
    callUuid,
    status: CallStatus.INITIAL,
    number,
    name,
    startTime: null,
    isOnHold: false,
    isMuted: false,
    callSource: 'softphone',
    direction: 'outbound',
    isUnparked,
  })
  setCurrentCall(callUuid)
  storeRecentlyDialedCall(getCurrentPbxId(), typeof target === 'string' ? number : target, findLineName)
  try {
    await getSipClient()?.startCall({
      callUuid,
      target: number,
      name,
      callerId: isEmergency || isUnparked ? undefined : callerId,
    })
    // The user may have hung up while the browser asked for the microphone.
    return getCall(callUuid) !== undefined
  } catch (error) {
    logger.error('startCall failed', error, { callUuid })
    // If there was a session, its end has already reported the error and removed the call.
    const call = getCall(callUuid)
    if (call) showCallFailedError(call)
    removeCall(callUuid)
    return false
  }
}

/** Returns whether there is an unanswered call to this number. */
function hasUnansweredCallTo(number: string): boolean {
  return [...getCalls().values()].some(call => isUnansweredOutbound(call) && call.number === number)
}

export async function endCall(callUuid: string): Promise<void> {
  const call = getCall(callUuid)
  if (!call || hasCallEnded(call)) return
  if (!isSoftphoneCall(call)) {
    logger.warn('Cannot end desk phone call via SIP', { callUuid })
    return
  }
  const session = getSipClient()?.getCall(callUuid)
  if (session) session.end()
  else {
    logger.warn('End call: no SIP session for call, removing it locally', { callUuid })
    removeCall(callUuid)
  }
}

export async function endAllSoftphoneCalls(): Promise<void> {
  const calls = [...getCalls().values()].filter(isSoftphoneCall)
  await Promise.all(calls.map(call => endCall(call.callUuid)))
}

/** Removes a call that is still listed although it has ended. Later events don't add it again for a while. */
export async function dismissCall(callUuid: string): Promise<void> {
  if (removeExampleCall(callUuid)) return
  const call = getCall(callUuid)
  logger.warn('Dismiss call requested (manual removal)', { callUuid, status: call?.status })
  telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.OrphanedCallCleanup, {
    layer: 'manual_dismiss',
    callSource: call?.callSource ?? 'unknown',
    callStatus: call?.status ?? 'unknown',
  })
  addDismissedCall(callUuid)
  const session = call && isSoftphoneCall(call) ? getSipClient()?.getCall(callUuid) : undefined
  removeCall(callUuid)
  session?.end()
}

/** Mutes or unmutes a call. Toggles the state if `isMuted` is missing. */
export function muteCall(callUuid: string, isMuted?: boolean): void {
  const call = getCall(callUuid)
  if (!call) return
  if (isSoftphoneCall(call)) updateCall(callUuid, { isMuted: isMuted ?? !call.isMuted })
  else logger.warn('Cannot mute desk phone call via SIP', { callUuid })
}

/** Sends a keypad tone to the remote party. */
export async function sendDtmf(callUuid: string, tone: string): Promise<void> {
  if (getCall(callUuid)?.status !== CallStatus.CONNECTED) return
  try {
    await getSipClient()?.getCall(callUuid)?.sendDtmf(tone)
  } catch (error) {
    logger.warn('dtmf failed', { callUuid, error })
  }
}
