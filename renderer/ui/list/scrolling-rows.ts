// What lists and tables share that draw only the rows in view.
import { type ScrollToOptions, useVirtualizer } from '@tanstack/react-virtual'
import { type ReactNode, useCallback, useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { drawAlso, observeViewport } from '../scroll/drawn-rows'
import { watchRemovedFocus } from './neighbour-focus'

const ESTIMATED_ROW_HEIGHT = 100
const ROWS_BEYOND_VIEW = 4
const END_REACHED_WAIT_MS = 100

export type BuildRow<Item> = (index: number, item: Item, isSelected: boolean) => ReactNode

export interface ScrollingRows<Item> {
  itemData: readonly Item[]
  /** Rows in view are built again when it is another function: keep it where the page is drawn often. */
  onBuildItemContent: BuildRow<Item>
  selectedItemIndex?: number | undefined
  /** The index stands in for a key that is not there. */
  getItemKey?: (item: Item, index: number) => string | number | null | undefined
  /** The user comes near the end: time to load what follows. */
  onEndReached?: (() => void) | undefined
  /** Which part of the rows, the last ones, counts as the end. */
  loadThresholdPercentage?: number
  /** The list goes there whenever this names another row or another way. */
  scrollToIndex?: { index: number; options?: ScrollToOptions } | undefined
  showLoaderFooter?: boolean
  /** What should have followed has not come. */
  onAskAgain?: (() => void) | undefined
}

interface Headings {
  /** Which rows are headings: the one above the first row in view stays in sight. */
  headingIndexes?: readonly number[]
}

/** The scrolling element takes `scroller`, and each row `measureElement` and its index as `data-index`. */
export function useScrollingRows<Item, Row extends Element>({
  itemData,
  getItemKey,
  onEndReached,
  onAskAgain,
  loadThresholdPercentage = 0.1,
  scrollToIndex,
  selectedItemIndex,
  headingIndexes = [],
}: Omit<ScrollingRows<Item>, 'onBuildItemContent'> & Headings) {
  const { language } = useTranslation().i18n
  const scroller = useRef<HTMLDivElement>(null)
  const topHeading = useRef<number>(undefined)
  const count = itemData.length
  const virtualizer = useVirtualizer<HTMLDivElement, Row>({
    count,
    getScrollElement: () => scroller.current,
    // biome-ignore lint/correctness/useExhaustiveDependencies: another function would have all rows measured anew, and screens write theirs in place
    getItemKey: useCallback(
      (index: number) => {
        const item = itemData[index]
        return (item === undefined ? undefined : getItemKey?.(item, index)) ?? index
      },
      [itemData],
    ),
    estimateSize: () => ESTIMATED_ROW_HEIGHT,
    overscan: ROWS_BEYOND_VIEW,
    observeElementRect: observeViewport,
    // What comes in at the top leaves the rows in view where they are, except at the top itself.
    anchorTo: scroller.current?.scrollTop ? 'end' : 'start',
    rangeExtractor: range => {
      topHeading.current = headingIndexes.findLast(index => index <= range.startIndex)
      // The focus returns to the selected row from the details beside the list.
      return drawAlso(
        [findFocusedRow(scroller.current, range.count), selectedItemIndex, topHeading.current],
        range,
      )
    },
  })
  const drawn = virtualizer.getVirtualItems()
  useEffect(() => (scroller.current ? watchRemovedFocus(scroller.current) : undefined), [])

  const lastCall = useRef({ at: Number.NEGATIVE_INFINITY, count: 0 })
  const reachEnd = useEffectEvent(() => {
    // What has not come waits for the button that says so, which would else go under the pointer.
    if (onAskAgain) return
    const now = performance.now()
    // A list that has grown in the meantime asks again at once: nothing else would make it.
    if (now - lastCall.current.at < END_REACHED_WAIT_MS && lastCall.current.count === count) return
    lastCall.current = { at: now, count }
    onEndReached?.()
  })
  const lastDrawn = drawn.at(-1)?.index ?? -1
  useEffect(() => {
    if (count > 0 && lastDrawn >= count * (1 - loadThresholdPercentage)) reachEnd()
  }, [lastDrawn, count, loadThresholdPercentage])

  const target = scrollToIndex?.index ?? -1
  const { align, behavior } = scrollToIndex?.options ?? {}
  useEffect(() => {
    if (target < 0) return
    const frame = requestAnimationFrame(() => {
      try {
        virtualizer.scrollToIndex(target, { ...(align && { align }), ...(behavior && { behavior }) })
      } catch (error) {
        if (scroller.current) console.error('Error scrolling to index:', error)
      }
    })
    return () => cancelAnimationFrame(frame)
  }, [virtualizer, target, align, behavior])

  return {
    language,
    scroller,
    drawn,
    topHeading: topHeading.current,
    height: virtualizer.getTotalSize(),
    measureElement: virtualizer.measureElement,
  }
}

/** A row that left the page with the focus in it would take the focus along. */
function findFocusedRow(list: Element | null, count: number): number | undefined {
  const focused = document.activeElement
  if (!list?.contains(focused)) return
  const index = Number(focused?.closest<HTMLElement>('[data-index]')?.dataset.index)
  return index < count ? index : undefined
}

interface RowContent<Item> {
  build: BuildRow<Item>
  index: number
  item: Item
  isSelected: boolean
  language: string
}

/** Built again when something of the row has changed, or the language, but not while the list scrolls. */
export function useRowContent<Item>({ build, index, item, isSelected, language }: RowContent<Item>) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: what stands in a row may take its words without listening for another language
  return useMemo(() => build(index, item, isSelected), [build, index, item, isSelected, language])
}
