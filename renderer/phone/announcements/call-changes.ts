// What somebody who cannot see the calls has to be told when they change.
import type { TFunction } from 'i18next'
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import { hasEnded, isUnansweredInbound } from '@/telephony/calls/call-rules'
import type { PhoneCall } from '../../../bridge/calls'
import { getIncomingCallAnnouncement } from './incoming-call-announcement'

interface SeenCall {
  call: PhoneCall
  isShown: boolean
}

/** By uuid, as the user was told of them last. */
export type CallSnapshot = ReadonlyMap<string, SeenCall>

export function takeSnapshot(
  calls: readonly PhoneCall[],
  isCallShown: (call: PhoneCall) => boolean,
): CallSnapshot {
  return new Map(calls.map(call => [call.callUuid, { call, isShown: isCallShown(call) }]))
}

/** `tellsUnansweredRemovals`: also that a call has gone which nobody here answered. */
export function describeCallChanges(
  previous: CallSnapshot,
  next: CallSnapshot,
  tellsUnansweredRemovals: boolean,
  t: TFunction,
): string[] {
  const changes = [...next.values()].flatMap(seen => {
    const before = previous.get(seen.call.callUuid)
    if (!seen.isShown) return []
    if (before?.isShown) return describeChange(before.call, seen.call, t)
    return isUnansweredInbound(seen.call) ? [getIncomingCallAnnouncement(seen.call, t)] : []
  })
  const removals = [...previous.values()].filter(
    ({ call, isShown }) =>
      isShown &&
      !next.has(call.callUuid) &&
      !hasEnded(call) &&
      // The message about the transfer is enough. "Call ended" would sound as if the caller had been cut off.
      !call.isTransferred &&
      (tellsUnansweredRemovals || !isCallUnanswered(call.status)),
  )
  return [...changes, ...removals.map(() => t('callAnnouncements.callEnded'))]
}

function describeChange(before: PhoneCall, now: PhoneCall, t: TFunction): string[] {
  if (hasEnded(before)) return []
  if (hasEnded(now)) return now.isTransferred ? [] : [t('callAnnouncements.callEnded')]
  return [
    isConnected(now) && !isConnected(before) && t('callAnnouncements.connected'),
    now.isOnHold !== before.isOnHold &&
      t(now.isOnHold ? 'callAnnouncements.onHold' : 'callAnnouncements.resumed'),
    now.isMuted !== before.isMuted &&
      t(now.isMuted ? 'callAnnouncements.muted' : 'callAnnouncements.unmuted'),
  ].filter(text => text !== false)
}

/** The user and the remote party hear each other. */
function isConnected({ status, isAwaitingMedia }: PhoneCall): boolean {
  return status === CallStatus.CONNECTED && !isAwaitingMedia
}
