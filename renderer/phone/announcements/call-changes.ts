// Creates the screen reader announcements for changes in the list of calls.
import type { TFunction } from 'i18next'
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import { hasCallEnded, isUnansweredInbound } from '@/telephony/calls/call-rules'
import type { PhoneCall } from '../../../bridge/calls'
import { getIncomingCallAnnouncement } from './incoming-call-announcement'

interface ListedCall {
  call: PhoneCall
  isShown: boolean
}

/** The calls at the time of the last announcement, by UUID. */
export type CallListSnapshot = ReadonlyMap<string, ListedCall>

export function createCallListSnapshot(
  calls: readonly PhoneCall[],
  isCallShown: (call: PhoneCall) => boolean,
): CallListSnapshot {
  return new Map(calls.map(call => [call.callUuid, { call, isShown: isCallShown(call) }]))
}

/**
 * Returns the announcements for the changes between two snapshots. With `announcesUnansweredRemovals`, they include calls
 * that ended without being answered here.
 */
export function getCallChangeAnnouncements(
  previous: CallListSnapshot,
  next: CallListSnapshot,
  announcesUnansweredRemovals: boolean,
  t: TFunction,
): string[] {
  const changes = [...next.values()].flatMap(current => {
    const before = previous.get(current.call.callUuid)
    if (!current.isShown) return []
    if (before?.isShown) return getChangeAnnouncements(before.call, current.call, t)
    return isUnansweredInbound(current.call) ? [getIncomingCallAnnouncement(current.call, t)] : []
  })
  const removals = [...previous.values()].filter(
    ({ call, isShown }) =>
      isShown &&
      !next.has(call.callUuid) &&
      !hasCallEnded(call) &&
      // The message about the transfer is enough. "Call ended" would sound as if the caller had been cut off.
      !call.isTransferred &&
      (announcesUnansweredRemovals || !isCallUnanswered(call.status)),
  )
  return [...changes, ...removals.map(() => t('callAnnouncements.callEnded'))]
}

function getChangeAnnouncements(before: PhoneCall, now: PhoneCall, t: TFunction): string[] {
  if (hasCallEnded(before)) return []
  if (hasCallEnded(now)) return now.isTransferred ? [] : [t('callAnnouncements.callEnded')]
  return [
    isConnected(now) && !isConnected(before) && t('callAnnouncements.connected'),
    now.isOnHold !== before.isOnHold &&
      t(now.isOnHold ? 'callAnnouncements.onHold' : 'callAnnouncements.resumed'),
    now.isMuted !== before.isMuted &&
      t(now.isMuted ? 'callAnnouncements.muted' : 'callAnnouncements.unmuted'),
  ].filter(text => text !== false)
}

/** Returns whether the user and the remote party can hear each other. */
function isConnected({ status, isAwaitingMedia }: PhoneCall): boolean {
  return status === CallStatus.CONNECTED && !isAwaitingMedia
}
