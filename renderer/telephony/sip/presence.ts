/** The presence of a parking lot or extension. */
export const PresenceState = {
  Unknown: 'unknown',
  /** The extension is ringing. */
  Connecting: 'connecting',
  Unavailable: 'unavailable',
  Available: 'available',
} as const
export type PresenceState = (typeof PresenceState)[keyof typeof PresenceState]

/**
 * The prefix of a parking lot's number in the address to which calls are transferred to park them, and whose presence
 * is watched.
 */
export const PARK_TARGET_PREFIX = 'park+'

const PRESENCE_OF_DIALOG = new Map<string | undefined, PresenceState>([
  ['confirmed', PresenceState.Unavailable],
  ['trying', PresenceState.Connecting],
  ['early', PresenceState.Connecting],
  ['terminated', PresenceState.Available],
])

/** Parses a presence notification of the PBX (dialog-info, RFC 4235). Only the first dialog counts. */
export function parseDialogPresence(body: string): PresenceState {
  const xml = new DOMParser().parseFromString(body, 'text/xml')
  const isValid = xml.getElementsByTagName('parsererror').length === 0
  const state = xml.getElementsByTagNameNS('*', 'state')[0]?.firstChild?.textContent?.toLowerCase()
  return (isValid && PRESENCE_OF_DIALOG.get(state)) || PresenceState.Unknown
}
