// Decides whether a call may ring during another call. An invitation and events of the desk phone may report the same
// call. If the call is rejected for one of them, it is also rejected for the other.
import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { isCurrentUserAvailableForQueues } from '../agent-queue/agent-status'
import { getCall, getCalls, removeCall } from '../calls/call-list'
import { deskPhoneEventStreamStateAtom, isOrphanedDeskphoneCall } from '../calls/lost-calls'
import type { SipCall } from '../sip/sip-call'

const STORED_MS = 30_000

const store = getDefaultStore()
const logger = createUserLogger('Webphone')
const rejectedAt = new Map<string, number>()

interface ArrivingCall {
  callUuid: string
  isQueueCall: boolean
  /** The softphone's session of this call, if it has one. */
  session: SipCall | undefined
  /** Whether the user has a call in another tab. */
  isBusyElsewhere?: boolean
}

/**
 * Rejects the call if there is another one and the user doesn't want a second call. Returns whether it was rejected.
 */
export function rejectUnwantedSecondCall(call: ArrivingCall): boolean {
  const { callUuid, session } = call
  // An answered call is never rejected. After an outage, the service repeats the events of its arrival.
  const listed = getCall(callUuid)
  if (listed && !isCallUnanswered(listed.status)) return false
  const reason = wasRejected(callUuid) ? 'refused before' : getRejectionReason(call)
  if (!reason) return false
  logger.info('Second call rejected', { callUuid, reason })
  if (!wasRejected(callUuid)) storeRejection(callUuid)
  void session?.reject('busy')
  removeCall(callUuid)
  return true
}

function getRejectionReason({ callUuid, isQueueCall, isBusyElsewhere }: ArrivingCall): string | undefined {
  const now = Date.now()
  const gap = store.get(deskPhoneEventStreamStateAtom)
  const isBusy = [...getCalls().values()].some(
    call =>
      call.callUuid !== callUuid &&
      call.status !== CallStatus.ENDED &&
      // After a lost hangup event, later callers must not hear the busy tone.
      !isOrphanedDeskphoneCall(call, now, gap),
  )
  if (!isBusy && !isBusyElsewhere) return undefined
  if (isQueueCall && isCurrentUserAvailableForQueues()) return 'queue_agent_already_on_call'
  // The label of this setting is "Respond with Busy to Second Call".
  return store.get(appSettingsAtom).webPhone.hasCallWaiting ? 'hasCallWaiting' : undefined
}

function wasRejected(callUuid: string): boolean {
  return Date.now() - (rejectedAt.get(callUuid) ?? Number.NEGATIVE_INFINITY) < STORED_MS
}

function storeRejection(callUuid: string): void {
  for (const uuid of rejectedAt.keys()) if (!wasRejected(uuid)) rejectedAt.delete(uuid)
  rejectedAt.set(callUuid, Date.now())
}
