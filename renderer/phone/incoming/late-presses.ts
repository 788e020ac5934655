// The caller may hang up, or a colleague answer, just before the user presses a button in the dialog of an incoming call.
// That press must not reach the page behind the dialog, where it could transfer a call or send a half-written text.
import { isEditableTarget } from '@/core/keyboard/key-target'
import { EARLY_CLICK_MS } from '@/core/page/accidental-clicks'

/** Keeps a late Enter or Space from the element that has got the focus back. */
export function ignorePressesBriefly(element: HTMLElement): void {
  const ignorePress = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && (event.key !== ' ' || isEditableTarget(event))) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  element.addEventListener('keydown', ignorePress, { capture: true })
  setTimeout(() => element.removeEventListener('keydown', ignorePress, { capture: true }), EARLY_CLICK_MS)
}

/**
 * Keeps all keys from the page until the user pauses or clicks. They are typing for another program, which this window
 * has covered. On the phone page, a typed date would be dialed.
 */
export function ignoreKeysUntilPause(pauseMs: number): void {
  const listening = new AbortController()
  const stop = () => listening.abort()
  let timer = setTimeout(stop, pauseMs)
  const ignoreKey = (event: KeyboardEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    clearTimeout(timer)
    timer = setTimeout(stop, pauseMs)
  }
  const options = { capture: true, signal: listening.signal }
  window.addEventListener('keydown', ignoreKey, options)
  window.addEventListener('pointerdown', stop, options)
}
