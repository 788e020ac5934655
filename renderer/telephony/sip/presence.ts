/** Whether a parking lot or somebody's extension is free. */
export const PresenceState = {
  Unknown: 'unknown',
  /** It rings. */
  Connecting: 'connecting',
  Unavailable: 'unavailable',
  Available: 'available',
} as const
export type PresenceState = (typeof PresenceState)[keyof typeof PresenceState]

/** In front of a lot's number: the address to which a call is handed to park it, and whose presence is followed. */
export const PARK_TARGET_PREFIX = 'park+'

const PRESENCE_OF_DIALOG = new Map<string | undefined, PresenceState>([
  ['confirmed', PresenceState.Unavailable],
  ['trying', PresenceState.Connecting],
  ['early', PresenceState.Connecting],
  ['terminated', PresenceState.Available],
])

/** Reads a notice of the PBX (dialog-info, RFC 4235): the first dialog counts. */
export function parseDialogPresence(body: string): PresenceState {
  const page = new DOMParser().parseFromString(body, 'text/xml')
  const isReadable = page.getElementsByTagName('parsererror').length === 0
  const state = page.getElementsByTagNameNS('*', 'state')[0]?.firstChild?.textContent?.toLowerCase()
  return (isReadable && PRESENCE_OF_DIALOG.get(state)) || PresenceState.Unknown
}
