import { type RefObject, useEffect, useRef } from 'react'

const BANNER_SLOT_FOCUSABLE_SELECTOR = [
  'a[href]',
  ...['button', 'input', 'select', 'textarea'].map(tag => `${tag}:not(:disabled)`),
  '[tabindex]:not([tabindex="-1"])',
].join(', ')

/** Elements that get the focus if no banner accepts it. */
const FALLBACKS = '#page-heading, #main-content'

/** Moves the focus to the next banner or to the page when the focused banner disappears. */
export function useBannerFocusKeeper(): RefObject<HTMLDivElement | null> {
  const stack = useRef<HTMLDivElement>(null)
  useEffect(() => (stack.current ? keepFocus(stack.current) : undefined), [])
  return stack
}

function keepFocus(stack: HTMLElement): () => void {
  let focused: Element | null = null

  const remember = ({ target }: FocusEvent) => {
    focused = target instanceof Element ? target : null
  }
  const forget = ({ relatedTarget }: FocusEvent) => {
    if (relatedTarget) focused = null
    // An element that was removed is detached only after this event.
    queueMicrotask(() => {
      if (document.activeElement !== focused && isInReach(focused)) focused = null
    })
  }
  const observer = new MutationObserver(() => {
    if (!focused || isInReach(focused)) return
    const isLost = !isInReach(document.activeElement) || document.activeElement === document.body
    focused = null
    if (isLost) moveFocus(stack)
  })
  stack.addEventListener('focusin', remember)
  stack.addEventListener('focusout', forget)
  observer.observe(stack, { childList: true, subtree: true, attributeFilter: ['inert'] })
  return () => {
    stack.removeEventListener('focusin', remember)
    stack.removeEventListener('focusout', forget)
    observer.disconnect()
  }
}

function isInReach(element: Element | null): boolean {
  return element?.isConnected === true && !element.closest('[inert]')
}

/** Focuses the first control of the visible banner that accepts the focus, or else a fallback. */
function moveFocus(stack: HTMLElement): void {
  const slot = stack.querySelector('[data-slot]:not([inert])')
  const controls = slot?.querySelectorAll<HTMLElement>(BANNER_SLOT_FOCUSABLE_SELECTOR) ?? []
  for (const target of [...controls, ...document.querySelectorAll<HTMLElement>(FALLBACKS)]) {
    target.focus({ preventScroll: true })
    if (document.activeElement === target) return
  }
}
