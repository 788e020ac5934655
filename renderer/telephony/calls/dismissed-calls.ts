// Calls that the user has rejected, or removed from the list because they had already ended. The PBX may still send
// events for them for a while.
const STORED_MS = 5 * 60_000

const dismissedAt = new Map<string, number>()

export function addDismissedCall(callUuid: string): void {
  dismissedAt.set(callUuid, Date.now())
  for (const uuid of dismissedAt.keys()) if (!isCallDismissed(uuid)) dismissedAt.delete(uuid)
}

export function removeDismissedCall(callUuid: string): void {
  dismissedAt.delete(callUuid)
}

export function isCallDismissed(callUuid: string): boolean {
  return Date.now() - (dismissedAt.get(callUuid) ?? Number.NEGATIVE_INFINITY) < STORED_MS
}
