// Incoming calls that stopped ringing here before the user answered them. If the user has answered on the desk phone,
// the event that says so often arrives after the softphone's invitation was canceled.
import { isCallUnanswered } from '@/core/settings/call-status'
import type { PhoneCall } from '../../../bridge/calls'

const STORED_MS = 5_000

const missed = new Map<string, PhoneCall>()

/**
 * Stores an unanswered call in memory for a few seconds, since the user may have answered it on the desk phone. Ignores
 * other calls.
 */
export function rememberCanceledInvitation(call: PhoneCall): void {
  if (!isCallUnanswered(call.status)) return
  missed.set(call.callUuid, call)
  setTimeout(() => missed.delete(call.callUuid), STORED_MS)
}

/** Returns the stored call and deletes it. */
export function consumeCanceledInvitation(callUuid: string): PhoneCall | undefined {
  const call = missed.get(callUuid)
  missed.delete(callUuid)
  return call
}
