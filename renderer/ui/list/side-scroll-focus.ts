import { type RefObject, useLayoutEffect } from 'react'

/**
 * Scrolls to the side when the focus moves to a control under the column that stays in view. Browsers only do this if
 * the whole control is covered.
 */
export function useSideScrollToFocus(scroller: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = scroller.current
    const handleFocus = ({ target }: FocusEvent) => {
      // Scrolling while the mouse button is pressed would move the control away from the pointer.
      if (!element || !(target instanceof Element) || !target.matches(':focus-visible')) return
      const actions = target.closest('tr')?.querySelector('[data-column="actions"]')
      if (!actions || actions.contains(target)) return
      const hiddenWidth = target.getBoundingClientRect().right - actions.getBoundingClientRect().left
      if (hiddenWidth > 0) element.scrollLeft += hiddenWidth
    }
    element?.addEventListener('focusin', handleFocus)
    return () => element?.removeEventListener('focusin', handleFocus)
  }, [scroller])
}
