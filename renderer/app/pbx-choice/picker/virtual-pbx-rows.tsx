/*
 * Draws a long list of PBXs by placing only the rows in and near the visible part of the scrolling
 * element that it is given. The virtualizer works out which indexes to draw and where, from the
 * loaded options, the row height and the offset of the list within the scroller. The last index
 * drawn also tells when the loaded options run out, so that the parent can load more.
 */
import { useVirtualizer } from '@tanstack/react-virtual'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { PbxSummary } from '@/core/service/pbxes'
import { PbxOption } from './pbx-option'
import styles from './picker.module.css'
import type { PickerOption } from './use-active-option'

const ROW_HEIGHT = 40
const ROWS_BEYOND_VIEW = 10
const ROWS_LEFT_AT_LOADING = 10

interface VirtualPbxRowsProps {
  /** What scrolls; other things may stand in it above the rows. */
  scroller: HTMLElement | null
  options: PickerOption[]
  /** How many there are, loaded or not. */
  total: number
  highlightedIndex: number
  isCurrent: (pbxId: number) => boolean
  onSelect: (pbx: PbxSummary) => void
  onEndNear: () => void
}

export function VirtualPbxRows({
  scroller,
  options,
  total,
  highlightedIndex,
  isCurrent,
  onSelect,
  onEndNear,
}: VirtualPbxRowsProps) {
  const element = useRef<HTMLDivElement>(null)
  const [top, setTop] = useState(0)
  // What stands above comes and goes with each search.
  useLayoutEffect(() => setTop(element.current?.offsetTop ?? 0))
  const virtualizer = useVirtualizer({
    count: options.length,
    getScrollElement: () => scroller,
    estimateSize: () => ROW_HEIGHT,
    overscan: ROWS_BEYOND_VIEW,
    scrollMargin: top,
  })
  const rows = virtualizer.getVirtualItems()

  useEffect(() => {
    // A negative index stands for no highlighted option and leaves the scroll position alone.
    if (highlightedIndex >= 0) virtualizer.scrollToIndex(highlightedIndex)
  }, [virtualizer, highlightedIndex])

  const lastRow = rows.at(-1)?.index ?? 0
  const loadMore = useEffectEvent(onEndNear)
  useEffect(() => {
    // With 50 options loaded, this asks for more once the row with index 40 is drawn, which the
    // overscan does before it is in view. The length is a dependency so that options that arrive
    // but still leave the end near lead to another request.
    if (lastRow >= options.length - ROWS_LEFT_AT_LOADING) loadMore()
  }, [lastRow, options.length])

  return (
    <div ref={element} className={styles.rows} style={{ height: virtualizer.getTotalSize() }}>
      {rows.map(({ index, start }) => {
        const option = options[index]
        // `start` includes the scroll margin, but the row is placed within the list. With 120
        // pixels above the list, the third row has a `start` of 200 and is moved by 80.
        return (
          option && (
            <div key={option.id} className={styles.row} style={{ transform: `translateY(${start - top}px)` }}>
              <PbxOption
                id={option.id}
                pbx={option.pbx}
                position={{ index, total }}
                isCurrent={isCurrent(option.pbx.id)}
                isHighlighted={index === highlightedIndex}
                onSelect={onSelect}
              />
            </div>
          )
        )
      })}
    </div>
  )
}
