import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'

interface WindowSize {
  width: number
  height: number
}

export function useWindowSize(onResize?: (size: WindowSize) => void): WindowSize {
  const [size, setSize] = useState(readSize)
  const handleResize = useEffectEvent(() => {
    const next = readSize()
    setSize(next)
    onResize?.(next)
  })
  useEffect(() => followResizes(() => handleResize()), [])
  return size
}

/** From which width on a window counts as one; styles name the same widths in their media queries. */
const BREAKPOINTS = [
  ['2xl', 1536],
  ['xl', 1280],
  ['lg', 1024],
  ['md', 768],
  ['sm', 480],
] as const

type Breakpoint = (typeof BREAKPOINTS)[number][0] | 'xs'

/** Draws a component again only when the window passes from one breakpoint to another. */
export function useBreakpoint(): Breakpoint {
  return useSyncExternalStore(followResizes, () => {
    return BREAKPOINTS.find(([, minWidth]) => window.innerWidth >= minWidth)?.[0] ?? 'xs'
  })
}

/** Renders the component again only when the window becomes narrower than this, in pixels, or no longer is. */
export function useIsWindowNarrowerThan(width: number): boolean {
  return useSyncExternalStore(followResizes, () => window.innerWidth < width)
}

/** Too narrow for names beside their icons, which are then only spoken. */
export function useIsNarrow(): boolean {
  const breakpoint = useBreakpoint()
  return breakpoint === 'xs' || breakpoint === 'sm'
}

function readSize(): WindowSize {
  return { width: window.innerWidth, height: window.innerHeight }
}

function followResizes(listener: () => void): () => void {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}
