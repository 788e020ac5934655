// The keyboard shortcuts of the player. Space works on the whole page, the others only if the focus is in the player.
import { getDefaultStore } from 'jotai'
import { type RefObject, useEffect, useRef } from 'react'
import { isInConversationAtom } from '@/core/events/call-start-events'
import { isKeyForLetter, useKeyPress } from '@/core/keyboard/key-press'
import { isEditableTarget, isInOpenPopup } from '@/core/keyboard/key-target'
import { skipPlayback, toggleMediaMute, togglePlayback } from './media'

const LONG_SKIP_MS = 10_000
const SHORT_SKIP_MS = 3_000

const LIST_ROLES = ['menu', 'menubar', 'listbox', 'combobox', 'grid', 'tree']
const ARROW_KEY_ROLES = ['slider', 'spinbutton', 'radiogroup', 'radio', 'tablist', 'tab', ...LIST_ROLES]
const SPACE_KEY_ROLES = [
  'button',
  'checkbox',
  'switch',
  'radio',
  'menuitem',
  'menuitemcheckbox',
  'menuitemradio',
  'option',
  'tab',
]

const createRoleSelector = (roles: string[]) => roles.map(role => `[role="${role}"]`).join()
const HANDLES_LETTERS = createRoleSelector(LIST_ROLES)
const HANDLES_ARROWS = `input[type="range"], ${createRoleSelector(ARROW_KEY_ROLES)}`
const HANDLES_SPACE = `button, summary, ${createRoleSelector(SPACE_KEY_ROLES)}`
/** Elements that handle Space themselves even if they were focused by a click. */
const ALWAYS_HANDLES_SPACE = 'input:not([type="range"])'

/** Controls `media` by keyboard, or nothing if it is `null`. */
export function usePlayerShortcuts(
  panel: RefObject<HTMLElement | null>,
  media: HTMLMediaElement | null,
): void {
  const clicked = useClickedElement()
  const canToggleWithSpace = (focused: Element | null) =>
    !focused?.matches(ALWAYS_HANDLES_SPACE) &&
    (!focused?.matches(HANDLES_SPACE) || focused === clicked.current)

  useKeyPress({
    filter: event => !event.defaultPrevented && !isEditableTarget(event) && !isInOpenPopup(event),
    onPress: event => {
      if (!media) return
      const { key, target } = event
      if (key === ' ') {
        if (media.paused && getDefaultStore().get(isInConversationAtom)) {
          // The remote party would hear the recording. Elsewhere on the page, Space presses the focused button, which may
          // be that of the microphone.
          if (panel.current?.contains(document.activeElement)) event.preventDefault()
          return
        }
        if (!canToggleWithSpace(document.activeElement) || isBehindDialog(panel.current)) return
        // Space would also scroll the page, or press the button that was clicked last.
        event.preventDefault()
        togglePlayback(media)
        return
      }
      if (event.altKey || event.ctrlKey || event.metaKey) return
      if (!(target instanceof Element) || !panel.current?.contains(target)) return
      const step = event.shiftKey ? SHORT_SKIP_MS : LONG_SKIP_MS
      if (isKeyForLetter(event, 'm') && !target.closest(HANDLES_LETTERS)) toggleMediaMute(media)
      if (key === 'ArrowLeft' && !target.closest(HANDLES_ARROWS)) skipPlayback(media, -step)
      if (key === 'ArrowRight' && !target.closest(HANDLES_ARROWS)) skipPlayback(media, step)
    },
  })
}

/** Returns whether a dialog is open that doesn't contain the player. */
function isBehindDialog(panel: HTMLElement | null): boolean {
  const dialogs = document.querySelectorAll(':is([role="dialog"], [role="alertdialog"])[data-state="open"]')
  return dialogs.length > 0 && ![...dialogs].some(dialog => dialog.contains(panel))
}

/**
 * Returns a ref to the focused element if it was focused by a click. Space then controls the player. On a control that
 * was focused by keyboard, Space must press that control.
 */
function useClickedElement(): RefObject<Element | null> {
  const clicked = useRef<Element>(null)
  useEffect(() => {
    const { activeElement } = document
    clicked.current = activeElement?.matches(':focus-visible') ? null : activeElement
    let isPointer = false
    const controller = new AbortController()
    const options = { capture: true, signal: controller.signal }
    const trackInputType = ({ type }: Event) => {
      isPointer = type === 'pointerdown'
    }
    window.addEventListener('pointerdown', trackInputType, options)
    window.addEventListener('keydown', trackInputType, options)
    window.addEventListener(
      'focus',
      ({ target }) => {
        clicked.current = isPointer && target instanceof Element ? target : null
      },
      options,
    )
    return () => controller.abort()
  }, [])
  return clicked
}
