// Ensures that only one conversation is active. When the user answers, starts or resumes a call, the others are first
// put on hold. If a remote party answers late, its call is put on hold, unless it is an emergency call. The list only
// shows what the PBX has confirmed.
import { isEmergencyNumber } from '@/core/formats/phone-numbers'
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus } from '@/core/settings/call-status'
import { appI18n } from '@/core/texts/app-i18n'
import type { PhoneCall } from '../../../../bridge/calls'
import {
  getCall,
  getCalls,
  getConference,
  getCurrentCall,
  removeCall,
  setCurrentCall,
  updateCall,
} from '../../calls/call-list'
import { isConnectedNotOnHold, isSoftphoneCall } from '../../calls/call-rules'
import { findUnheldCallsInOtherTabs, holdCallsInOtherTabs, sendToOtherTabs } from '../../calls/other-tabs'
import { getSipClient } from '../../sip/sip-state'
import { emitCallToastEvent, getCallLabel, showCallError } from './messages'

/** After this time, an error shows that a call could not be held or resumed. */
const TIMEOUT_MS = 5_000

const logger = createUserLogger('Webphone')
const pendingChanges = new Map<string, Promise<void>>()

/**
 * Holds or resumes a call, together with its conference. Resuming puts the other calls on hold. Toggles the state if
 * `isOnHold` is missing.
 */
export async function holdCall(callUuid: string, isOnHold?: boolean): Promise<void> {
  const call = getCall(callUuid)
  if (!call || call.isHoldPending) return
  if (isOnHold ?? !call.isOnHold) {
    await Promise.all(getCallsOfConference(callUuid).map(uuid => setHold(uuid, true)))
  } else await switchCall(callUuid)
}

/** Resumes this call, or all calls of its conference. Makes it the current call and puts the others on hold. */
export async function switchCall(callUuid: string): Promise<void> {
  const call = getCall(callUuid)
  if (!call || call.status !== CallStatus.CONNECTED || !isSoftphoneCall(call)) return
  const resumedCalls = getCallsOfConference(callUuid)
  const others = await holdAllOtherCallsOrNone(resumedCalls)
  if (!others) return
  await Promise.all(resumedCalls.map(uuid => setHold(uuid, false)))
  // This remote party may have just hung up, but not the others of the conference.
  const resumed = [callUuid, ...resumedCalls].find(uuid => isConnectedNotOnHold(getCall(uuid)))
  if (resumed) {
    // If the user has turned to another call in the meantime, this one is about to be put on hold again.
    if (!pendingChanges.has(resumed)) setCurrentCall(resumed)
  }
  // If the remote parties have just hung up, the user returns to the former calls.
  else if (!resumedCalls.some(getCall)) await resumeCalls(others)
}

/**
 * Connects the user with a remote party that has just answered. If the user has started another conversation in the
 * meantime, in this or another tab, the new call is put on hold. For an emergency call, the others are put on hold.
 */
export async function activateOrHoldAnsweredCall(callUuid: string): Promise<void> {
  if (isEmergencyNumber(getCall(callUuid)?.number ?? '')) {
    setCurrentCall(callUuid)
    await holdOtherCalls([callUuid])
    return
  }
  const isTalkingElsewhere = (await findUnheldCallsInOtherTabs([callUuid])).length > 0
  if (isTalkingElsewhere || findUnheldCalls([callUuid]).length > 0) {
    await setHold(callUuid, true)
    // The user doesn't hear that the remote party has answered, and would let it wait.
    showHeldCallsToast([callUuid])
  } else setCurrentCall(callUuid)
}

/** Shows a toast that names those of the calls that are on hold. */
export function showHeldCallsToast(callUuids: readonly string[]): void {
  const heldCalls = callUuids.flatMap(callUuid => getCall(callUuid) ?? []).filter(call => call.isOnHold)
  if (heldCalls.length === 0) return
  const context = heldCalls.map(getCallLabel).join(' & ')
  emitCallToastEvent('Success', { operation: 'call_held', context })
}

/**
 * Resumes calls that were put on hold for another one, which was not connected. Does nothing if the user has started
 * another conversation in the meantime.
 */
export async function resumeCalls(callUuids: readonly string[]): Promise<void> {
  if (findUnheldCalls(callUuids).length > 0) return
  sendToOtherTabs('resume', { callUuids })
  await Promise.all(callUuids.map(callUuid => setHold(callUuid, false)))
}

/** Returns the uuids of all calls in the conference of this call, or only its own if there is none. */
function getCallsOfConference(callUuid: string): readonly string[] {
  const conference = getConference()?.callUuids ?? []
  return conference.includes(callUuid) ? conference : [callUuid]
}

/** Returns the connected softphone calls of this tab that are not on hold, or are just being resumed. */
function findUnheldCalls(except: readonly string[] = []): PhoneCall[] {
  const isBeingResumed = (call: PhoneCall) => call.isOnHold && call.isHoldPending
  return [...getCalls().values()].filter(
    call =>
      isSoftphoneCall(call) &&
      (isConnectedNotOnHold(call) || isBeingResumed(call)) &&
      !except.includes(call.callUuid),
  )
}

/**
 * Puts all other calls on hold, in all tabs, before the user turns to another call. Resolves to their uuids. If one is
 * still connected after the timeout, resolves to `undefined` and resumes the rest: the user stays with them.
 */
export async function holdAllOtherCallsOrNone(except: readonly string[] = []): Promise<string[] | undefined> {
  const others = [...findUnheldCalls(except), ...(await findUnheldCallsInOtherTabs(except))]
  const callUuids = others.map(call => call.callUuid)
  if (await holdOtherCalls(except)) return callUuids
  void resumeCalls(callUuids)
}

/** Puts all other calls on hold, in all tabs. Resolves to false if one is still connected after the timeout. */
export async function holdOtherCalls(except: readonly string[] = []): Promise<boolean> {
  const [isHeldHere, isHeldElsewhere] = await Promise.all([
    holdOtherCallsInThisTab(except),
    holdCallsInOtherTabs(except),
  ])
  // The other tab also shows the error, but the user doesn't see that tab.
  if (!isHeldElsewhere) showCallError(appI18n.t('callAnnouncements.holdFailed'))
  return isHeldHere && isHeldElsewhere
}

/** Puts the other calls of this tab on hold. Resolves to false if one is still connected after the timeout. */
export async function holdOtherCallsInThisTab(except: readonly string[] = []): Promise<boolean> {
  const others = findUnheldCalls(except)
  if (others.length === 0) return true
  const timeout = new Promise(resolve => setTimeout(resolve, TIMEOUT_MS))
  await Promise.race([Promise.all(others.map(call => setHold(call.callUuid, true))), timeout])
  return findUnheldCalls(except).length === 0
}

/** Holds or resumes a call. Requests for the same call run one after another, so the last one applies. */
export function setHold(callUuid: string, isOnHold: boolean): Promise<void> {
  const earlier = pendingChanges.get(callUuid)
  const startChange = () => changeHold(callUuid, isOnHold)
  const change: Promise<void> = (earlier ? earlier.then(startChange) : startChange()).finally(() => {
    if (pendingChanges.get(callUuid) === change) pendingChanges.delete(callUuid)
  })
  pendingChanges.set(callUuid, change)
  return change
}

async function changeHold(callUuid: string, isOnHold: boolean): Promise<void> {
  const call = getCall(callUuid)
  if (call?.status !== CallStatus.CONNECTED || call.isOnHold === isOnHold) return
  if (!isSoftphoneCall(call)) {
    logger.warn('Cannot hold desk phone call via SIP', { callUuid })
    return
  }
  const session = getSipClient()?.getCall(callUuid)
  if (!session) {
    logger.warn('SIP session does not exist for call - cleaning up stale call', { callUuid })
    removeCall(callUuid)
    return
  }
  updateCall(callUuid, { isHoldPending: true })
  const text = appI18n.t(isOnHold ? 'callAnnouncements.holdFailed' : 'callAnnouncements.resumeFailed')
  let wasErrorShown = false
  const timer = setTimeout(() => {
    wasErrorShown = true
    showCallError(text)
  }, TIMEOUT_MS)
  try {
    await session.hold(isOnHold)
    updateCall(callUuid, { isOnHold, isHoldPending: false })
    if (!isOnHold && !getCurrentCall()) setCurrentCall(callUuid)
  } catch (error) {
    updateCall(callUuid, { isHoldPending: false })
    // If the call has ended in the meantime, there is nothing to report.
    if (!session.isEstablished) return
    logger.warn('Hold operation failed', { callUuid, isOnHold, error })
    if (!wasErrorShown) showCallError(text)
  } finally {
    clearTimeout(timer)
  }
}
