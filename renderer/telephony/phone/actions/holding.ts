// One conversation at a time. A call that the user accepts, places or resumes puts the others on hold first; a call
// that is answered late is put on hold itself. Only what the PBX has agreed to is shown.
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus } from '@/core/settings/call-status'
import { appI18n } from '@/core/texts/app-i18n'
import type { PhoneCall } from '../../../../bridge/calls'
import {
  changeCall,
  getActiveCall,
  getCall,
  getCalls,
  getConference,
  removeCall,
  setActiveCall,
} from '../../calls/call-list'
import { isInConversation, isSoftphoneCall } from '../../calls/call-rules'
import { askOtherTabs, findOpenElsewhere, holdElsewhere } from '../../calls/other-tabs'
import { getSipClient } from '../../sip/sip-state'
import { tellFailure } from './notices'

/** How long somebody waits for a call to be held, or taken up, before they hear that it doesn't work. */
const PATIENCE_MS = 5_000

const logger = createUserLogger('Webphone')
const running = new Map<string, Promise<void>>()

/** Without `isOnHold` the other way round. Nobody of a conference hears on. */
export async function holdCall(callUuid: string, isOnHold?: boolean): Promise<void> {
  const call = getCall(callUuid)
  if (!call || call.isHoldPending) return
  if (isOnHold ?? !call.isOnHold) {
    await Promise.all(findParties(callUuid).map(uuid => setHold(uuid, true)))
  } else await switchCall(callUuid)
}

/** Makes this the call that the user talks on. A conference comes back whole. */
export async function switchCall(callUuid: string): Promise<void> {
  const call = getCall(callUuid)
  if (!call || call.status !== CallStatus.CONNECTED || !isSoftphoneCall(call)) return
  const coming = findParties(callUuid)
  const others = await findOthers(coming)
  if (!(await holdOthers(coming))) return
  await Promise.all(coming.map(uuid => setHold(uuid, false)))
  if (isInConversation(getCall(callUuid))) setActiveCall(callUuid)
  // They have hung up in that moment.
  else if (!coming.some(getCall)) await bringBack(others)
}

/** To whom the user's line is open, here or in another tab, but for these. */
export async function findOthers(except: readonly string[]): Promise<string[]> {
  return [...findOpenCalls(except), ...(await findOpenElsewhere(except))].map(call => call.callUuid)
}

/**
 * Connects the user with a remote party that has just answered. If the user has started another conversation in the
 * meantime, in this or another tab, the new call is put on hold.
 */
export async function connectAnsweredCall(callUuid: string): Promise<void> {
  const isTalkingElsewhere = (await findOpenElsewhere([callUuid])).length > 0
  if (isTalkingElsewhere || findOpenCalls([callUuid]).length > 0) await setHold(callUuid, true)
  else setActiveCall(callUuid)
}

/** Nobody has come in the place of these, who were put on hold. */
export async function bringBack(callUuids: readonly string[]): Promise<void> {
  askOtherTabs('resume', { callUuids })
  await Promise.all(callUuids.map(callUuid => setHold(callUuid, false)))
}

/** Those who are steered with this call: its conference, or itself alone. */
function findParties(callUuid: string): readonly string[] {
  const conference = getConference()?.callUuids ?? []
  return conference.includes(callUuid) ? conference : [callUuid]
}

/** All to whom the user's line is open, or will be in a moment, as far as the softphone carries them. */
function findOpenCalls(except: readonly string[] = []): PhoneCall[] {
  const isComingBack = (call: PhoneCall) => call.isOnHold && call.isHoldPending
  return [...getCalls().values()].filter(
    call =>
      isSoftphoneCall(call) &&
      (isInConversation(call) || isComingBack(call)) &&
      !except.includes(call.callUuid),
  )
}

/** Tells whether nobody else is left on the line, here or in another tab. */
export async function holdOthers(except: readonly string[] = []): Promise<boolean> {
  const [isHeldHere, isHeldElsewhere] = await Promise.all([holdOthersHere(except), holdElsewhere(except)])
  // The other tab says so too, where nobody looks.
  if (!isHeldElsewhere) tellFailure(appI18n.t('callAnnouncements.holdFailed'))
  return isHeldHere && isHeldElsewhere
}

/** The same for the calls of this tab alone. */
export async function holdOthersHere(except: readonly string[] = []): Promise<boolean> {
  const others = findOpenCalls(except)
  if (others.length === 0) return true
  const patience = new Promise(resolve => setTimeout(resolve, PATIENCE_MS))
  await Promise.race([Promise.all(others.map(call => setHold(call.callUuid, true))), patience])
  return findOpenCalls(except).length === 0
}

/** One request at a time for each call; the last one counts. */
export function setHold(callUuid: string, isOnHold: boolean): Promise<void> {
  const earlier = running.get(callUuid)
  const begin = () => changeHold(callUuid, isOnHold)
  const change: Promise<void> = (earlier ? earlier.then(begin) : begin()).finally(() => {
    if (running.get(callUuid) === change) running.delete(callUuid)
  })
  running.set(callUuid, change)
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
  changeCall(callUuid, { isHoldPending: true })
  const text = appI18n.t(isOnHold ? 'callAnnouncements.holdFailed' : 'callAnnouncements.resumeFailed')
  let isTold = false
  const silence = setTimeout(() => {
    isTold = true
    tellFailure(text)
  }, PATIENCE_MS)
  try {
    await session.hold(isOnHold)
    changeCall(callUuid, { isOnHold, isHoldPending: false })
    if (!isOnHold && !getActiveCall()) setActiveCall(callUuid)
  } catch (error) {
    changeCall(callUuid, { isHoldPending: false })
    // A call that has ended meanwhile says enough.
    if (!session.isEstablished) return
    logger.warn('Hold operation failed', { callUuid, isOnHold, error })
    if (!isTold) tellFailure(text)
  } finally {
    clearTimeout(silence)
  }
}
