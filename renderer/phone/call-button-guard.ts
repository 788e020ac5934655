import { type RefCallback, useCallback } from 'react'
import { isEditableTarget } from '@/core/keyboard/key-target'
import { ignoreClicksAfterChange } from '@/core/page/accidental-clicks'

/**
 * Returns a ref for an element around the buttons of a call or of a text in the popup, or for one such button:
 *
 * - The buttons ignore clicks for a moment after they have appeared or `value` has changed, unless the user has caused
 *   this.
 * - A click doesn't focus them. Otherwise, if the user goes on typing, the next space would press the same button
 *   again, and resume a call that was just put on hold.
 */
export function useCallButtonGuard(value?: unknown): RefCallback<HTMLElement> {
  // biome-ignore lint/correctness/useExhaustiveDependencies: React calls a ref again when it is another function
  return useCallback((element: HTMLElement) => guardButtons(element), [value])
}

function guardButtons(element: HTMLElement): () => void {
  const acceptClicks = ignoreClicksAfterChange(element)
  element.addEventListener('mousedown', keepFocus)
  return () => {
    element.removeEventListener('mousedown', keepFocus)
    acceptClicks()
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
