import { type RefObject, useEffect, useRef } from 'react'

const BANNER_SLOT_FOCUSABLE_SELECTOR = [
  'a[href]',
  ...['button', 'input', 'select', 'textarea'].map(tag => `${tag}:not(:disabled)`),
  '[tabindex]:not([tabindex="-1"])',
].join(', ')

/** The ids of the elements that get the focus if no banner accepts it. Screen readers read the focused one. */
const FALLBACK_IDS = ['page-heading', 'main-content']

/** Moves the focus to the next banner or to the page when the focused banner disappears. */
export function useBannerFocusKeeper(): RefObject<HTMLDivElement | null> {
  const stack = useRef<HTMLDivElement>(null)
  useEffect(() => (stack.current ? watchFocus(stack.current) : undefined), [])
  return stack
}

function watchFocus(stack: HTMLElement): () => void {
  let focused: Element | null = null

  const handleFocusIn = ({ target }: FocusEvent) => {
    focused = target instanceof Element ? target : null
  }
  const handleFocusOut = ({ relatedTarget }: FocusEvent) => {
    if (relatedTarget) focused = null
    // An element that was removed is detached only after this event.
    queueMicrotask(() => {
      if (document.activeElement !== focused && isReachable(focused)) focused = null
    })
  }
  const observer = new MutationObserver(() => {
    if (!focused || isReachable(focused)) return
    const isLost = !isReachable(document.activeElement) || document.activeElement === document.body
    focused = null
    if (isLost) moveFocus(stack)
  })
  stack.addEventListener('focusin', handleFocusIn)
  stack.addEventListener('focusout', handleFocusOut)
  observer.observe(stack, { childList: true, subtree: true, attributeFilter: ['inert'] })
  return () => {
    stack.removeEventListener('focusin', handleFocusIn)
    stack.removeEventListener('focusout', handleFocusOut)
    observer.disconnect()
  }
}

function isReachable(element: Element | null): boolean {
  return element?.isConnected === true && !element.closest('[inert]')
}

/**
 * Focuses the first control of the visible banner that accepts the focus, or else the heading or content of the page.
 */
function moveFocus(stack: HTMLElement): void {
  const slot = stack.querySelector('[data-slot]:not([inert])')
  const controls = slot?.querySelectorAll<HTMLElement>(BANNER_SLOT_FOCUSABLE_SELECTOR) ?? []
  for (const target of [...controls, ...FALLBACK_IDS.map(id => document.getElementById(id))]) {
    target?.focus({ preventScroll: true })
    if (document.activeElement === target) return
  }
}
