import { type FocusEvent, useEffect, useRef } from 'react'

/** A pointer that only sweeps over the tiles asks for nothing. */
const AT_REST_MS = 140

/** Asks for what the element may open while the pointer or the focus rests on it. */
export function usePrefetchAtRest(prefetch: () => unknown) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const stop = () => clearTimeout(timer.current)
  const start = () => {
    stop()
    timer.current = setTimeout(prefetch, AT_REST_MS)
  }
  return {
    onPointerEnter: start,
    onPointerLeave: stop,
    onFocus: start,
    onBlur: ({ currentTarget, relatedTarget }: FocusEvent) => {
      if (!currentTarget.contains(relatedTarget)) stop()
    },
  }
}
