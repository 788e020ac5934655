import { type RefObject, useEffect, useRef } from 'react'

/** On these the Enter key has a meaning of its own. */
const FILTER_INTERACTIVE_SELECTOR =
  'button, a[href], [role="button"], input[type="checkbox"], [role="checkbox"]'

export function findControl({ target }: Event): Element | null {
  return target instanceof Element ? target.closest(FILTER_INTERACTIVE_SELECTOR) : null
}

/** The control that the pointer pressed last, until the focus goes elsewhere. */
export function usePressedControl(isEnabled: boolean): RefObject<Element | null> {
  const control = useRef<Element>(null)
  useEffect(() => {
    if (!isEnabled) return
    const remember = (event: MouseEvent) => {
      // A click by the keyboard counts none.
      if (event.detail > 0) control.current = findControl(event)
    }
    const forget = (event: FocusEvent) => {
      if (event.target !== control.current) control.current = null
    }
    document.addEventListener('click', remember, true)
    document.addEventListener('focusin', forget)
    return () => {
      document.removeEventListener('click', remember, true)
      document.removeEventListener('focusin', forget)
      control.current = null
    }
  }, [isEnabled])
  return control
}
