// Where the status page leads back to: the screen from which it was opened, and the control that opened it.
import { setFocusReturnTarget } from '@/core/page/focus-return'

const KEY = 'statusReturnTo'

let opener: HTMLElement | null = null

/** Said by whoever leads to the page. */
export function setStatusReturnTo(path: string, openedBy: HTMLElement | null): void {
  opener = openedBy
  try {
    sessionStorage.setItem(KEY, path)
  } catch {
    // Then it leads to the first screen.
  }
}

/** The path to go to; the opener has the focus there if it still shows. */
export function takeStatusReturn(): string {
  setFocusReturnTarget(opener)
  opener = null
  try {
    return sessionStorage.getItem(KEY) ?? '/'
  } catch {
    return '/'
  }
}
