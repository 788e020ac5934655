import { type RefObject, useLayoutEffect, useState } from 'react'

const MAX_PAGE_WIDTH = 900

/** Returns the width for a page inside this element, or `undefined` while the element has no size. */
export function usePdfPageWidth(element: RefObject<HTMLElement | null>): number | undefined {
  const [width, setWidth] = useState<number>()
  useLayoutEffect(() => {
    const area = element.current
    if (!area) return
    const measure = () => setWidth(Math.min(area.clientWidth, MAX_PAGE_WIDTH) || undefined)
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(area)
    return () => observer.disconnect()
  }, [element])
  return width
}
