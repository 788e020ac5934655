import { type RefObject, useEffect, useRef } from 'react'

/**
 * The button that turns the phone on or off goes with that. Whoever pressed it by keyboard goes on from the first
 * button in `place`.
 */
export function useKeyboardStay(place: RefObject<HTMLElement | null>, isPhoneOn: boolean): void {
  const wasPhoneOn = useRef(isPhoneOn)
  useEffect(() => {
    if (wasPhoneOn.current === isPhoneOn) return
    wasPhoneOn.current = isPhoneOn
    if (document.activeElement === document.body) place.current?.querySelector('button')?.focus()
  }, [place, isPhoneOn])
}
