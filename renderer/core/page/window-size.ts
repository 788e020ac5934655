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
  useEffect(() => watchWindowSize(() => handleResize()), [])
  return size
}

/** Minimum window widths in pixels. The media queries in style sheets use the same values. */
const BREAKPOINTS = [
  ['2xl', 1536],
  ['xl', 1280],
  ['lg', 1024],
  ['md', 768],
  ['sm', 480],
] as const

type Breakpoint = (typeof BREAKPOINTS)[number][0] | 'xs'

/** Returns the current breakpoint. The component renders again only when that changes. */
export function useBreakpoint(): Breakpoint {
  return useSyncExternalStore(watchWindowSize, () => {
    return BREAKPOINTS.find(([, minWidth]) => window.innerWidth >= minWidth)?.[0] ?? 'xs'
  })
}

/** Returns whether the window is narrower than `width` pixels. The component renders again only when that changes. */
export function useIsWindowNarrowerThan(width: number): boolean {
  return useSyncExternalStore(watchWindowSize, () => window.innerWidth < width)
}

/** Returns whether the window is too narrow for visible labels next to icons. */
export function useIsNarrow(): boolean {
  const breakpoint = useBreakpoint()
  return breakpoint === 'xs' || breakpoint === 'sm'
}

function readSize(): WindowSize {
  return { width: window.innerWidth, height: window.innerHeight }
}

function watchWindowSize(listener: () => void): () => void {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}
