// Where the keyboard is while dialogs come and go.
import { ariaHidden } from '@zag-js/aria-hidden'
import { getInitialFocus } from '@zag-js/dom-query'
import { trapFocus } from '@zag-js/focus-trap'
import { useEffectEvent, useInsertionEffect, useLayoutEffect, useRef } from 'react'
import { findBesideDialogs, isBesideDialogs } from './beside-dialogs'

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
  const panel = useRef<HTMLElement>(null)
  // Before anything inside the dialog can take the focus.
  useInsertionEffect(() => {
    const opener = document.activeElement
    if (!open || !opener) return
    const around = opener.closest(DIALOG)
    openers.current = [opener, ...((around && openersByPanel.get(around)) ?? [])]
  }, [open])

  const findNext = () => leaveToNewer(finalFocusEl?.() ?? openers.current.find(isInReach) ?? null)
  const findInitial = useEffectEvent(() =>
    // The user may focus a control before the dialog's first frame. The focus then stays there.
    getInitialFocus({
      root: panel.current,
      getInitialEl: () => initialFocusEl?.() ?? panel.current?.querySelector<HTMLElement>(':focus') ?? null,
    }),
  )
  const findReturn = useEffectEvent(findNext)
  // The dialog library does both only for the dialog alone. They begin before the dialog is visible: otherwise a dialog
  // below would take the focus back from a button that is pressed at once.
  useLayoutEffect(() => {
    if (!open) return
    const reveal = ariaHidden(() => [panel.current, ...findBesideDialogs()])
    const release =
      takesFocus &&
      trapFocus([() => panel.current, ...findBesideDialogs()], {
        preventScroll: true,
        getShadowRoot: true,
        initialFocus: () => findInitial(),
        setReturnFocus: previous => findReturn() ?? previous,
      })
    // A click on a call card leaves the focus in the form, so the user can go on typing.
    const keepFocus = (event: MouseEvent) => {
      if (isBesideDialogs(event.target)) event.preventDefault()
    }
    document.addEventListener('mousedown', keepFocus, true)
    return () => {
      reveal()
      if (release) release()
      document.removeEventListener('mousedown', keepFocus, true)
    }
  }, [open, takesFocus])
  return {
    registerPanel: (element: HTMLElement | null) => {
      panel.current = element
      if (element) openersByPanel.set(element, openers.current)
    },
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

/** Returns the dialog that opened last. */
export function findOpenDialog(): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>(`${DIALOG}[data-state="open"]`)].at(-1)
}

export function findFocused(): HTMLElement | null {
  return document.activeElement instanceof HTMLElement ? document.activeElement : null
}

function isInReach(element: Element): element is HTMLElement {
  return (
    element instanceof HTMLElement &&
    element.isConnected &&
    !element.closest(`${DIALOG}[data-state="closed"]`)
  )
}
