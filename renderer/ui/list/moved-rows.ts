import type { VirtualItem } from '@tanstack/react-virtual'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { ignoreClicksAfterChange } from '@/core/page/accidental-clicks'

/** Rows also move by a few pixels when the row above them is measured. */
const TOLERANCE_PX = 10

interface MovedRowsOptions {
  scroller: RefObject<HTMLElement | null>
  items: readonly unknown[]
  renderedRows: readonly VirtualItem[]
  /** The scroll position before the current render. */
  scrollTop: number
  /** The rows still belong to the previous search. */
  isPlaceholderData: boolean
}

/**
 * Makes the rows of a list ignore clicks for a moment after a change of `items` has moved them. Otherwise, a click could
 * hit the row that has just replaced the intended one.
 */
export function useIgnoreClicksAfterMove({
  scroller,
  items,
  renderedRows,
  scrollTop,
  isPlaceholderData,
}: MovedRowsOptions): void {
  const last = useRef({ items, isPlaceholderData, starts: new Map<VirtualItem['key'], number>() })
  const acceptClicks = useRef<() => void>(undefined)
  useLayoutEffect(() => {
    const { current: previous } = last
    const starts = new Map(renderedRows.map(({ key, start }) => [key, start]))
    last.current = { items, isPlaceholderData, starts }
    const list = scroller.current
    if (items === previous.items || !list) return
    const scrolled = list.scrollTop - scrollTop
    const hasMoved = renderedRows.some(({ key, start }) => {
      const previousStart = previous.starts.get(key)
      // A new row of a search has replaced one of the previous search, which the user could still click.
      if (previousStart === undefined) return previous.isPlaceholderData
      return Math.abs(start - previousStart - scrolled) > TOLERANCE_PX
    })
    const rows = list.querySelector<HTMLElement>('ul, tbody')
    if (!hasMoved || !rows) return
    acceptClicks.current?.()
    acceptClicks.current = ignoreClicksAfterChange(rows, { hasOnlyMoved: true })
  })
  useEffect(() => () => acceptClicks.current?.(), [])
}
