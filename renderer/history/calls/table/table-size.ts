import { type RefObject, useLayoutEffect, useState } from 'react'

export type TableSize = 'small' | 'medium' | 'large'

/** From which width on, in pixels. */
const ROOM_FOR_LARGE = 840
const ROOM_FOR_MEDIUM = 590

/** What fits in there. The window alone doesn't tell: the navigation and an open call take their share of it. */
export function useTableSize(frame: RefObject<HTMLElement | null>): TableSize {
  const [size, setSize] = useState<TableSize>('large')
  useLayoutEffect(() => {
    const element = frame.current
    if (!element) return
    const measure = () => setSize(findSize(element.clientWidth))
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [frame])
  return size
}

function findSize(width: number): TableSize {
  if (width >= ROOM_FOR_LARGE) return 'large'
  return width >= ROOM_FOR_MEDIUM ? 'medium' : 'small'
}
