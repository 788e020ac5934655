// Links from the browser to the installed desktop app, and the user's preference for opening them.
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredEnumParser,
  createStoredObjectParser,
  parseStoredBoolean,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

/** Whether links to the web app open in the desktop app. */
export const DesktopLinkMode = { Ask: 'ask', Always: 'always', Never: 'never' } as const
export type DesktopLinkMode = (typeof DesktopLinkMode)[keyof typeof DesktopLinkMode]

export interface DesktopAppDetectionState {
  mode?: DesktopLinkMode
  /** Written by earlier versions for `never`. */
  ignoreDesktopApp?: boolean
  /** The time at which the user last postponed the decision, in ISO 8601. */
  lastDismissDate?: string
}

/** To change the mode, set this to an object that contains only the mode. */
export const desktopLinkPreferenceAtom = createStoredAtom<DesktopAppDetectionState>(
  StorageKey.DesktopAppDetection,
  {},
  createStoredObjectParser(
    {},
    {
      mode: createStoredEnumParser(...Object.values(DesktopLinkMode)),
      ignoreDesktopApp: parseStoredBoolean,
      lastDismissDate: parseStoredString,
    },
  ),
)

export function getDesktopLinkMode({ mode, ignoreDesktopApp }: DesktopAppDetectionState): DesktopLinkMode {
  return mode ?? (ignoreDesktopApp === true ? DesktopLinkMode.Never : DesktopLinkMode.Ask)
}

/** Returns a link that opens a path in the desktop app. */
export function toAppLink(path: string): string {
  return `vantri://${path.replace(/^\//, '')}`
}

/**
 * The frame must stay until the user has answered the browser's prompt for opening the app, because removing the frame
 * closes the prompt.
 */
const FRAME_LIFETIME_MS = 60_000

/** Opens an app link. The page stays open, even if the desktop app isn't installed. */
export function launchAppLink(url: string): void {
  const frame = document.createElement('iframe')
  frame.hidden = true
  frame.src = url
  document.body.append(frame)
  setTimeout(() => frame.remove(), FRAME_LIFETIME_MS)
}
