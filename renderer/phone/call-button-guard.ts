import { type RefCallback, useCallback } from 'react'
import { isEditableTarget } from '@/core/keyboard/key-target'
import { clearLastClick, EARLY_CLICK_MS, ignoreClicksAfterChange } from '@/core/page/accidental-clicks'
import type { PhoneCall } from '../../bridge/calls'

/**
 * Returns a ref for an element around the buttons of a call or of a text in the popup, or for one such button:
 *
 * - The buttons ignore clicks for a moment after they have appeared or `value` has changed, unless the user has caused
 *   this. The user is never the cause if `call` has just begun to ring, and always if it has just been answered: this
 *   may take a while after the click.
 * - A click doesn't focus them. Otherwise, if the user goes on typing, the next space would press the same button
 *   again, and resume a call that was just put on hold.
 */
export function useCallButtonGuard(value?: unknown, call?: PhoneCall): RefCallback<HTMLElement> {
  // biome-ignore lint/correctness/useExhaustiveDependencies: React calls a ref again when it is another function
  return useCallback((element: HTMLElement) => guardButtons(element, call), [value])
}

function guardButtons(element: HTMLElement, call?: PhoneCall): () => void {
  const isRecent = (time?: Date | null) => time && Date.now() - time.getTime() < EARLY_CLICK_MS
  if (call?.direction === 'inbound' && isRecent(call.startTime)) clearLastClick()
  const acceptClicks = isRecent(call?.answeredAt) ? () => {} : ignoreClicksAfterChange(element)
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
