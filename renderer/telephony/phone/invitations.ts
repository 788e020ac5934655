import { getDefaultStore } from 'jotai'
import { createUserLogger } from '@/core/session/use-logger'
import { CallStatus } from '@/core/settings/call-status'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { getCall, getPendingInvitation, setPendingInvitationUuid, upsertCall } from '../calls/call-list'
import { isUnansweredInbound } from '../calls/call-rules'
import { isOtherTabOnCall } from '../calls/other-tabs'
import type { IncomingInvite } from '../sip/sip-client'
import { rejectUnwantedSecondCall } from './second-calls'

const UNKNOWN_NUMBER = 'Unknown Number'

const logger = createUserLogger('Webphone')

/** Handles an incoming call: rejects it if the user's settings say so, otherwise lists it and lets it ring. */
export async function handleIncomingInvite({
  call,
  isClickToCall,
  isPageOrIntercom,
  queueId,
}: IncomingInvite): Promise<void> {
  const { callUuid, remoteParty } = call
  const isQueueCall = queueId !== undefined
  logger.info('Incoming invite received', { callUuid, isClickToCall, isPageOrIntercom, isQueueCall })
  if (isClickToCall && !getDefaultStore().get(appSettingsAtom).webPhone.allowClickToCallIncoming) {
    logger.info('Invite auto-rejected', { callUuid, reason: 'Click-to-call' })
    void call.reject()
    return
  }
  const isBusyElsewhere = await isOtherTabOnCall()
  if (call.hasEnded || rejectUnwantedSecondCall({ callUuid, isQueueCall, session: call, isBusyElsewhere }))
    return
  void call.ring()
  // The events of the desk phone may have listed the call already, with more information about the caller.
  const listed = getCall(callUuid)
  const isKnown = listed !== undefined && listed.status !== CallStatus.INITIAL
  const number = remoteParty.number ?? UNKNOWN_NUMBER
  upsertCall({
    ...listed,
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
  })
  const pending = getPendingInvitation()
  if (!pending || !isUnansweredInbound(pending)) setPendingInvitationUuid(callUuid)
}
