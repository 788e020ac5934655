import { type RefObject, useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'

export type CallTableSize = 'small' | 'medium' | 'large'

interface ListLayout {
  tableSize: CallTableSize
  /** Whether the date range and the filter show their names beside their icons. */
  hasFilterLabels: boolean
  hasExportLabel: boolean
}

const WIDEST_LAYOUT: ListLayout = { tableSize: 'large', hasFilterLabels: true, hasExportLabel: true }
const NARROWEST_LAYOUT: ListLayout = { tableSize: 'small', hasFilterLabels: false, hasExportLabel: false }

/** The minimum width of the list for each layout, in pixels. The toolbar then fits on one line in every language. */
const LAYOUTS: [minWidth: number, ListLayout][] = [
  [840, WIDEST_LAYOUT],
  [740, { tableSize: 'medium', hasFilterLabels: true, hasExportLabel: false }],
  [590, { tableSize: 'medium', hasFilterLabels: false, hasExportLabel: false }],
]

/**
 * Returns the layout that fits into the frame of the list. The width of the window is not enough to select one,
 * because the navigation and an open call take a part of it.
 */
export function useCallListLayout(frame: RefObject<HTMLElement | null>): ListLayout {
  const [layout, setLayout] = useState(WIDEST_LAYOUT)
  useLayoutEffect(() => {
    const element = frame.current
    if (!element) return
    const measure = () => setLayout(findLayout(element.clientWidth))
    measure()
    // Without `flushSync`, the browser would first paint the previous columns in the new width.
    const observer = new ResizeObserver(() => flushSync(measure))
    observer.observe(element)
    return () => observer.disconnect()
  }, [frame])
  return layout
}

function findLayout(width: number): ListLayout {
  return LAYOUTS.find(([minWidth]) => width >= minWidth)?.[1] ?? NARROWEST_LAYOUT
}
