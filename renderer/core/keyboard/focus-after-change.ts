import { type RefObject, useEffect, useRef } from 'react'

/** Moves the focus to the first button in `container` when a change of `state` has removed the focused button. */
export function useFocusAfterChange(container: RefObject<HTMLElement | null>, state: unknown): void {
  const previousState = useRef(state)
  useEffect(() => {
    if (previousState.current === state) return
    previousState.current = state
    if (document.activeElement === document.body) container.current?.querySelector('button')?.focus()
  }, [container, state])
}
