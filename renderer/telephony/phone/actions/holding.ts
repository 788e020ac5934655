// One conversation at a time: whoever begins or takes up a call puts the others on hold first, and only what the
// PBX has agreed to is shown.
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus } from '@/core/settings/call-status'
import { appI18n } from '@/core/texts/app-i18n'
import type { PhoneCall } from '../../../../shell/bridge/contract'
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
import { getSipClient } from '../../sip/sip-state'
import { say } from './notices'

/** How long somebody who wants to take the next call waits for the last one to be held. */
const PATIENCE_MS = 5_000

const logger = createUserLogger('Webphone')
const running = new Map<string, Promise<void>>()

/** Without `isOnHold` the other way round. */
export async function holdCall(callUuid: string, isOnHold?: boolean): Promise<void> {
  const call = getCall(callUuid)
  if (!call || call.isHoldPending) return
  if (isOnHold ?? !call.isOnHold) await setHold(callUuid, true)
  else await switchCall(callUuid)
}

/** Makes this the call that the user talks on. */
export async function switchCall(callUuid: string): Promise<void> {
  const call = getCall(callUuid)
  if (!call || call.status !== CallStatus.CONNECTED || !isSoftphoneCall(call)) return
  const companions = getConference()?.callUuids.includes(callUuid) ? getConference()?.callUuids : undefined
  if (!(await holdOthers(companions ?? [callUuid]))) return
  await setHold(callUuid, false)
  if (isInConversation(getCall(callUuid))) setActiveCall(callUuid)
}

/** Those with whom the user talks now, as far as the softphone carries them. */
export function findConversations(except: readonly string[] = []): PhoneCall[] {
  return [...getCalls().values()].filter(
    call => isSoftphoneCall(call) && isInConversation(call) && !except.includes(call.callUuid),
  )
}

/** Tells whether nobody else is left on the line. */
export async function holdOthers(except: readonly string[] = []): Promise<boolean> {
  const others = findConversations(except)
  if (others.length === 0) return true
  const patience = new Promise(resolve => setTimeout(resolve, PATIENCE_MS))
  await Promise.race([Promise.all(others.map(call => setHold(call.callUuid, true))), patience])
  return findConversations(except).length === 0
}

/** One request at a time for each call; whoever asks meanwhile waits for that one. */
export function setHold(callUuid: string, isOnHold: boolean): Promise<void> {
  const change =
    running.get(callUuid) ??
    changeHold(callUuid, isOnHold).finally(() => {
      running.delete(callUuid)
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
  try {
    await session.hold(isOnHold)
    changeCall(callUuid, { isOnHold, isHoldPending: false })
    if (!isOnHold && !getActiveCall()) setActiveCall(callUuid)
  } catch (error) {
    changeCall(callUuid, { isHoldPending: false })
    // A call that has ended meanwhile says enough.
    if (!session.isEstablished) return
    logger.warn('Hold operation failed', { callUuid, isOnHold, error })
    say(appI18n.t(isOnHold ? 'callAnnouncements.holdFailed' : 'callAnnouncements.resumeFailed'))
  }
}
