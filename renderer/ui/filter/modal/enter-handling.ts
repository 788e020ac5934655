import { type RefObject, useEffect, useRef } from 'react'

/** Elements that handle the Enter key themselves. */
const FILTER_INTERACTIVE_SELECTOR =
  'button, a[href], [role="button"], input[type="checkbox"], [role="checkbox"]'

export function findElementHandlingEnter({ target }: Event): Element | null {
  return target instanceof Element ? target.closest(FILTER_INTERACTIVE_SELECTOR) : null
}

/** Returns a ref to the control that was last clicked with the pointer. It is cleared when the focus moves away. */
export function useLastClickedControl(isEnabled: boolean): RefObject<Element | null> {
  const control = useRef<Element>(null)
  useEffect(() => {
    if (!isEnabled) return
    const handleClick = (event: MouseEvent) => {
      // `detail` is 0 for a click that was caused by a key.
      if (event.detail > 0) control.current = findElementHandlingEnter(event)
    }
    const handleFocus = (event: FocusEvent) => {
      if (event.target !== control.current) control.current = null
    }
    document.addEventListener('click', handleClick, true)
    document.addEventListener('focusin', handleFocus)
    return () => {
      document.removeEventListener('click', handleClick, true)
      document.removeEventListener('focusin', handleFocus)
      control.current = null
    }
  }, [isEnabled])
  return control
}
