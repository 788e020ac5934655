// Where the keyboard is while dialogs come and go.
import { useInsertionEffect, useRef } from 'react'

const DIALOG = ':is([role="dialog"], [role="alertdialog"])'

/** For each dialog: what it was opened from, then what the dialog around that was opened from, and so on. */
const openersByPanel = new WeakMap<Element, readonly Element[]>()

interface DialogFocus {
  open: boolean
  /** False leaves the keyboard where it is. */
  takesFocus: boolean
  initialFocusEl?: (() => HTMLElement | null) | undefined
  finalFocusEl?: (() => HTMLElement | null) | undefined
}

/**
 * Remembers where the focus was when a dialog opened. One dialog often opens as another one closes: then the
 * way back leads past the closed one.
 */
export function useDialogFocus({ open, takesFocus, initialFocusEl, finalFocusEl }: DialogFocus) {
  const openers = useRef<readonly Element[]>([])
  const panel = useRef<Element>(null)
  // Before anything inside the dialog can take the focus.
  useInsertionEffect(() => {
    const opener = document.activeElement
    if (!open || !opener) return
    const around = opener.closest(DIALOG)
    openers.current = [opener, ...((around && openersByPanel.get(around)) ?? [])]
  }, [open])

  const findNext = () => leaveToNewer(finalFocusEl?.() ?? openers.current.find(isInReach) ?? null)
  return {
    registerPanel: (element: Element | null) => {
      panel.current = element
      if (element) openersByPanel.set(element, openers.current)
    },
    /** What has the focus first; nothing leaves that to the dialog. */
    findFirst: () => {
      if (!takesFocus) return findFocused()
      // Whoever is quicker than the dialog's first frame stays on the control that they chose.
      return initialFocusEl?.() ?? panel.current?.querySelector<HTMLElement>(':focus') ?? null
    },
    /** What has it after the dialog. */
    findNext,
    /** A dialog takes the focus with its first frame: one that was answered sooner doesn't give it back. */
    returnIfLost: () => {
      if (!takesFocus) return
      // After the dialog has gone, and what it does itself is done.
      setTimeout(() => {
        if (document.activeElement === document.body) findNext()?.focus({ preventScroll: true })
      })
    },
  }
}

/** Where another dialog has opened meanwhile, the keyboard stays in that. */
function leaveToNewer(target: HTMLElement | null): HTMLElement | null {
  const focused = findFocused()
  const newer = focused?.closest(`${DIALOG}[data-state="open"]`)
  return newer && !newer.contains(target) ? focused : target
}

function findFocused(): HTMLElement | null {
  return document.activeElement instanceof HTMLElement ? document.activeElement : null
}

function isInReach(element: Element): element is HTMLElement {
  return (
    element instanceof HTMLElement &&
    element.isConnected &&
    !element.closest(`${DIALOG}[data-state="closed"]`)
  )
}
