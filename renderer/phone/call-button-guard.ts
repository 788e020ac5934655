import { type RefCallback, useCallback } from 'react'
import { isEditableTarget } from '@/core/keyboard/key-target'
import { IGNORES_CLICKS_ATTRIBUTE } from '@/core/page/accidental-clicks'

/** How long a button ignores the user after it has got another meaning. */
export const EARLY_CLICK_MS = 500

/**
 * Returns a ref for an element around the buttons of a call or of a text in the popup, or for one such button. It
 * prevents presses that the user doesn't intend:
 *
 * - The buttons ignore clicks, Enter and Space for a moment after they have appeared or `value` has changed. The user
 *   meant what was in this place before.
 * - A click doesn't focus them. Otherwise, if the user goes on typing, the next space would press the same button
 *   again, and resume a call that was just put on hold.
 */
export function useCallButtonGuard(value?: unknown): RefCallback<HTMLElement> {
  // biome-ignore lint/correctness/useExhaustiveDependencies: React calls a ref again when it is another function
  return useCallback((element: HTMLElement) => guardButtons(element), [value])
}

function guardButtons(element: HTMLElement): () => void {
  const listeners = new AbortController()
  const { signal } = listeners
  let timer: ReturnType<typeof setTimeout> | undefined
  const accept = () => {
    element.style.removeProperty('pointer-events')
    element.removeAttribute(IGNORES_CLICKS_ATTRIBUTE)
  }
  const ignore = () => {
    clearTimeout(timer)
    element.style.pointerEvents = 'none'
    element.setAttribute(IGNORES_CLICKS_ATTRIBUTE, '')
    timer = setTimeout(accept, EARLY_CLICK_MS)
  }
  // The keyboard and screen readers cause a click too.
  const stopEarlyClick = (event: Event) => element.style.pointerEvents === 'none' && event.stopPropagation()
  element.addEventListener('click', stopEarlyClick, { capture: true, signal })
  element.addEventListener('mousedown', keepFocus, { signal })
  // The window may have appeared under the pointer.
  document.addEventListener('visibilitychange', ignore, { signal })
  ignore()
  return () => {
    listeners.abort()
    clearTimeout(timer)
    accept()
  }
}

/** Prevents that a click focuses a button, except one that opens something: the focus returns to it later. */
function keepFocus(event: MouseEvent): void {
  const button = event.target instanceof Element && event.target.closest('button')
  if (!button || button.matches('[aria-expanded]')) return
  // A dialog returns the focus to a text field too, and the user can go on typing there.
  const needsFocus =
    button.matches('[aria-haspopup]') && !isEditableTarget({ target: document.activeElement })
  if (!needsFocus) event.preventDefault()
}
