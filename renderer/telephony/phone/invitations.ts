import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus } from '@/core/settings/call-status'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { getCall, getPendingInvitation, setPendingInvitation, upsertCall } from '../calls/call-list'
import { isUnansweredInbound } from '../calls/call-rules'
import type { IncomingInvite } from '../sip/sip-client'
import { refuseSecondCall } from './second-calls'

const UNKNOWN_NUMBER = 'Unknown Number'

const logger = createUserLogger('Webphone')

/** Refuses an incoming call that the user doesn't want; else lists it and lets it ring. */
export function takeInvitation({ call, isClickToCall, isPageOrIntercom, queueId }: IncomingInvite): void {
  const { callUuid, remoteParty } = call
  const isQueueCall = queueId !== undefined
  logger.info('Incoming invite received', { callUuid, isClickToCall, isPageOrIntercom, isQueueCall })
  if (isClickToCall && !getDefaultStore().get(appSettingsAtom).webPhone.allowClickToCallIncoming) {
    logger.info('Invite auto-rejected', { callUuid, reason: 'Click-to-call' })
    void call.reject()
    return
  }
  if (refuseSecondCall({ callUuid, isQueueCall, session: call })) return
  void call.ring()
  // The desk phone's events may have told of the call first, and know more about the caller.
  const listed = getCall(callUuid)
  const isKnown = listed !== undefined && listed.status !== CallStatus.INITIAL
  const number = remoteParty.number ?? UNKNOWN_NUMBER
  upsertCall({
    callUuid,
    status: isKnown ? listed.status : CallStatus.RINGING,
    number,
    name: remoteParty.name,
    startTime: listed?.startTime ?? new Date(),
    isOnHold: listed?.isOnHold ?? false,
    isMuted: listed?.isMuted ?? false,
    callSource: 'softphone',
    direction: 'inbound',
    isPageOrIntercom,
    sipCallerId: { number, name: remoteParty.name },
    ...(listed?.contactInfo && { contactInfo: listed.contactInfo }),
  })
  const pending = getPendingInvitation()
  if (!pending || !isUnansweredInbound(pending)) setPendingInvitation(callUuid)
}
