// Recognizes calls in the list that have ended without an event: the event was lost, or there is no SIP session any
// more.
import { atom } from 'jotai'
import { CallStatus, isCallUnanswered } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'

const MINUTE_MS = 60_000

/** How often to look for lost calls. */
export const WATCHDOG_INTERVAL_MS = 10_000
const UNANSWERED_CALL_LIMIT_MS = 2 * MINUTE_MS
const DESK_PHONE_RECONNECT_GRACE_MS = 5 * MINUTE_MS
const DESK_PHONE_CONNECTED_LIMIT_MS = 8 * 60 * MINUTE_MS

/** The state of the connections that deliver the events of desk phones. */
interface EventStreamState {
  /** When one of the connections was last lost. */
  lastDisconnectAt: number | undefined
  isDisconnected: boolean
  /** Calls that the service has confirmed as active since the last disconnection. */
  confirmedCalls: ReadonlySet<string>
}

export const deskPhoneEventStreamStateAtom = atom<EventStreamState>({
  lastDisconnectAt: undefined,
  isDisconnected: false,
  confirmedCalls: new Set<string>(),
})

export function isOrphanedDeskphoneCall(
  call: PhoneCall,
  now: number,
  { lastDisconnectAt, isDisconnected, confirmedCalls }: EventStreamState,
): boolean {
  if (call.callSource !== 'deskphone' || !call.startTime) return false
  const startedAt = call.startTime.getTime()
  switch (call.status) {
    case CallStatus.INITIAL:
    case CallStatus.RINGING:
      return now - startedAt > UNANSWERED_CALL_LIMIT_MS
    case CallStatus.CONNECTED: {
      const hadGap = lastDisconnectAt !== undefined && lastDisconnectAt > startedAt
      return hadGap && !confirmedCalls.has(call.callUuid)
        ? !isDisconnected && now - lastDisconnectAt > DESK_PHONE_RECONNECT_GRACE_MS
        : now - startedAt > DESK_PHONE_CONNECTED_LIMIT_MS
    }
    default:
      return false
  }
}

export function isStuckCall(call: PhoneCall, now: number): boolean {
  const startedAt = call.startTime?.getTime() ?? Number.NEGATIVE_INFINITY
  return isCallUnanswered(call.status) && now - startedAt > UNANSWERED_CALL_LIMIT_MS
}
