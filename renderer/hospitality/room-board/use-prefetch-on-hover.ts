import { type FocusEvent, useEffect, useRef } from 'react'

/** The delay avoids requests while the pointer only moves across the tiles. */
const HOVER_DELAY_MS = 140

/** Prefetches the content that an element opens, once the pointer or the focus stays on it. */
export function usePrefetchOnHover(prefetch: () => unknown) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const stop = () => clearTimeout(timer.current)
  const start = () => {
    stop()
    timer.current = setTimeout(prefetch, HOVER_DELAY_MS)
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
