import { useInsertionEffect, useRef } from 'react'

const DIALOG = ':is([role="dialog"], [role="alertdialog"])'

/** For each dialog: what it was opened from, then what the dialog around that was opened from, and so on. */
const openersByPanel = new WeakMap<Element, readonly Element[]>()

/**
 * Remembers where the focus was when a dialog opened. One dialog often opens as another one closes: then the
 * way back leads past the closed one.
 */
export function useOpener(open: boolean) {
  const openers = useRef<readonly Element[]>([])
  const panel = useRef<Element>(null)
  // Before anything inside the dialog can take the focus.
  useInsertionEffect(() => {
    const opener = document.activeElement
    if (!open || !opener) return
    const around = opener.closest(DIALOG)
    openers.current = [opener, ...((around && openersByPanel.get(around)) ?? [])]
  }, [open])
  return {
    registerPanel: (element: Element | null) => {
      panel.current = element
      if (element) openersByPanel.set(element, openers.current)
    },
    /** Whoever is quicker than the dialog's first frame stays on the control that they chose. */
    findChosen: () => panel.current?.querySelector<HTMLElement>(':focus') ?? null,
    findOpener: () => openers.current.find(isInReach) ?? null,
  }
}

/** Where another dialog has opened meanwhile, the keyboard stays in that. */
export function leaveFocusToNewer(target: HTMLElement | null): HTMLElement | null {
  const focused = document.activeElement
  const newer = focused?.closest(`${DIALOG}[data-state="open"]`)
  return newer && !newer.contains(target) && focused instanceof HTMLElement ? focused : target
}

/** A dialog takes the focus with its first frame: one that was answered sooner doesn't give it back. */
export function focusIfLost(findTarget: () => HTMLElement | null): void {
  // After the dialog has gone, and what it does itself is done.
  setTimeout(() => {
    if (document.activeElement === document.body) findTarget()?.focus({ preventScroll: true })
  })
}

function isInReach(element: Element): element is HTMLElement {
  return (
    element instanceof HTMLElement &&
    element.isConnected &&
    !element.closest(`${DIALOG}[data-state="closed"]`)
  )
}
