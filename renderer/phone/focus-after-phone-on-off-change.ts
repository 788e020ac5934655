import { type RefObject, useEffect, useRef } from 'react'

/** Moves the focus to the first button in `container` when turning the phone on or off has removed the focused button. */
export function useFocusAfterPhoneOnOffChange(
  container: RefObject<HTMLElement | null>,
  isPhoneOn: boolean,
): void {
  const wasPhoneOn = useRef(isPhoneOn)
  useEffect(() => {
    if (wasPhoneOn.current === isPhoneOn) return
    wasPhoneOn.current = isPhoneOn
    if (document.activeElement === document.body) container.current?.querySelector('button')?.focus()
  }, [container, isPhoneOn])
}
