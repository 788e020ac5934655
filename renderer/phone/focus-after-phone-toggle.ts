import { type RefObject, useEffect, useRef } from 'react'

/** Moves the focus to the first button in `place` when turning the phone on or off has removed the focused button. */
export function useFocusAfterPhoneToggle(place: RefObject<HTMLElement | null>, isPhoneOn: boolean): void {
  const wasPhoneOn = useRef(isPhoneOn)
  useEffect(() => {
    if (wasPhoneOn.current === isPhoneOn) return
    wasPhoneOn.current = isPhoneOn
    if (document.activeElement === document.body) place.current?.querySelector('button')?.focus()
  }, [place, isPhoneOn])
}
