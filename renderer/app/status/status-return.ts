// Stores the page and the control from which the status page was opened, to return to them.
import { setFocusReturnTarget } from '@/core/keyboard/focus-return'

const KEY = 'statusReturnTo'

let opener: HTMLElement | null = null

/** Must be called before opening the status page. */
export function setStatusReturnTo(path: string, openedBy: HTMLElement | null): void {
  opener = openedBy
  try {
    sessionStorage.setItem(KEY, path)
  } catch {
    // Without storage, the status page returns to the start page.
  }
}

/** Returns the path to return to. The control that opened the status page gets the focus there, if it still exists. */
export function getReturnPathAndRestoreFocus(): string {
  setFocusReturnTarget(opener)
  opener = null
  try {
    return sessionStorage.getItem(KEY) ?? '/'
  } catch {
    return '/'
  }
}
