// From a browser to the installed desktop app: links that open it, and whether the user wants to be led there.
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asFlag, asObject, asOneOf, asText } from '@/core/storage/stored-shapes'

/** Whether links to the web app open in the desktop app. */
export const DesktopLinkMode = { Ask: 'ask', Always: 'always', Never: 'never' } as const
export type DesktopLinkMode = (typeof DesktopLinkMode)[keyof typeof DesktopLinkMode]

export interface DesktopAppDetectionState {
  mode?: DesktopLinkMode
  /** Written by earlier versions for `never`. */
  ignoreDesktopApp?: boolean
  /** When the user last put off the question (ISO 8601). */
  lastDismissDate?: string
}

/** To choose a mode, set it to the mode alone. */
export const desktopAppDetectionAtom = storedAtom<DesktopAppDetectionState>(
  StorageKey.DesktopAppDetection,
  {},
  asObject(
    {},
    {
      mode: asOneOf(...Object.values(DesktopLinkMode)),
      ignoreDesktopApp: asFlag,
      lastDismissDate: asText,
    },
  ),
)

export function getDesktopLinkMode({ mode, ignoreDesktopApp }: DesktopAppDetectionState): DesktopLinkMode {
  return mode ?? (ignoreDesktopApp === true ? DesktopLinkMode.Never : DesktopLinkMode.Ask)
}

/** The link that opens a path of this app in the desktop app. */
export function toAppLink(path: string): string {
  return `vantri://${path.replace(/^\//, '')}`
}

/** For so long a browser may ask the system who opens the link, and the user whether it may: that ends with the frame. */
const LAUNCH_MS = 60_000

/** Opens an app link, and keeps the page even where nothing answers to it. */
export function launchAppLink(url: string): void {
  const frame = document.createElement('iframe')
  frame.hidden = true
  frame.src = url
  document.body.append(frame)
  setTimeout(() => frame.remove(), LAUNCH_MS)
}
