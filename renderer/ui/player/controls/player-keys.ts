// The keyboard shortcuts of the player. Space works on the whole page, the others only if the focus is in the player.
import { type RefObject, useEffect, useRef } from 'react'
import { isKeyForLetter, useKeyPress } from '@/core/keyboard/key-press'
import { isEditableTarget, isInOpenPopup } from '@/core/keyboard/key-target'

const LONG_SKIP_MS = 10_000
const SHORT_SKIP_MS = 3_000

const LISTS = ['menu', 'menubar', 'listbox', 'combobox', 'grid', 'tree']
const ARROW_USERS = ['slider', 'spinbutton', 'radiogroup', 'radio', 'tablist', 'tab', ...LISTS]
const SPACE_USERS = [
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

const listRoles = (roles: string[]) => roles.map(role => `[role="${role}"]`).join()
const TAKES_LETTERS = listRoles(LISTS)
const TAKES_ARROWS = `input[type="range"], ${listRoles(ARROW_USERS)}`
const TAKES_SPACE = `button, summary, ${listRoles(SPACE_USERS)}`
/** Elements that handle Space themselves even if they were focused by a click. */
const KEEPS_SPACE = 'input:not([type="range"])'

interface PlayerKeysOptions {
  isDisabled: boolean
  togglePlay: () => void
  toggleMute: () => void
  skip: (milliseconds: number) => void
}

export function usePlayerShortcuts(
  panel: RefObject<HTMLElement | null>,
  { isDisabled, togglePlay, toggleMute, skip }: PlayerKeysOptions,
): void {
  const clicked = useClickedElement()
  const canToggleWithSpace = (focused: Element | null) =>
    !focused?.matches(KEEPS_SPACE) && (!focused?.matches(TAKES_SPACE) || focused === clicked.current)

  useKeyPress({
    filter: event =>
      !isDisabled && !event.defaultPrevented && !isEditableTarget(event) && !isInOpenPopup(event),
    onPress: event => {
      const { key, target } = event
      if (key === ' ') {
        if (!canToggleWithSpace(document.activeElement) || isBehindDialog(panel.current)) return
        // Space would also scroll the page, or press the button that was clicked last.
        event.preventDefault()
        togglePlay()
        return
      }
      if (event.altKey || event.ctrlKey || event.metaKey) return
      if (!(target instanceof Element) || !panel.current?.contains(target)) return
      const step = event.shiftKey ? SHORT_SKIP_MS : LONG_SKIP_MS
      if (isKeyForLetter(event, 'm') && !target.closest(TAKES_LETTERS)) toggleMute()
      if (key === 'ArrowLeft' && !target.closest(TAKES_ARROWS)) skip(-step)
      if (key === 'ArrowRight' && !target.closest(TAKES_ARROWS)) skip(step)
    },
  })
}

/** Returns whether a dialog is open that doesn't contain the player. */
function isBehindDialog(panel: HTMLElement | null): boolean {
  const dialogs = document.querySelectorAll(':is([role="dialog"], [role="alertdialog"])[data-state="open"]')
  return dialogs.length > 0 && ![...dialogs].some(dialog => dialog.contains(panel))
}

/**
 * Returns the focused element if it was focused by a click. Space then controls the player. On a control that was
 * focused by keyboard, Space must press that control.
 */
function useClickedElement(): RefObject<Element | null> {
  const clicked = useRef<Element>(null)
  useEffect(() => {
    const { activeElement } = document
    clicked.current = activeElement?.matches(':focus-visible') ? null : activeElement
    let isPointer = false
    const listening = new AbortController()
    const options = { capture: true, signal: listening.signal }
    const note = ({ type }: Event) => {
      isPointer = type === 'pointerdown'
    }
    window.addEventListener('pointerdown', note, options)
    window.addEventListener('keydown', note, options)
    window.addEventListener(
      'focus',
      ({ target }) => {
        clicked.current = isPointer && target instanceof Element ? target : null
      },
      options,
    )
    return () => listening.abort()
  }, [])
  return clicked
}
