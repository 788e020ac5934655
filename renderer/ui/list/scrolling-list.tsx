import { type ScrollToOptions, useVirtualizer } from '@tanstack/react-virtual'
import {
  type ComponentProps,
  type CSSProperties,
  type ReactNode,
  type Ref,
  useCallback,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
} from 'react'
import { Spinner } from '../placeholder/spinner'
import { drawAlso, observeViewport } from '../scroll/drawn-rows'
import { ScrollContainer } from '../scroll/scroll-container'
import { classNames } from '../theme/class-names'
import styles from './scrolling-list.module.css'

const SCROLLING_LIST_ITEM_CLASS = 'vantri-list-item'
const ESTIMATED_ROW_HEIGHT = 100
const ROWS_BEYOND_VIEW = 4
const END_REACHED_WAIT_MS = 100

type BuildRow<Item> = (index: number, item: Item, isSelected: boolean) => ReactNode

interface ScrollingListProps<Item> extends Omit<ComponentProps<typeof ScrollContainer>, 'ref' | 'children'> {
  itemData: readonly Item[]
  /** Rows in view are built again when it is another function: keep it where the page is drawn often. */
  onBuildItemContent: BuildRow<Item>
  selectedItemIndex?: number | undefined
  /** The index stands in for a key that is not there. */
  getItemKey?: (item: Item, index: number) => string | number | null | undefined
  itemSpacing?: CSSProperties['paddingTop']
  /** The user comes near the end: time to load what follows. */
  onEndReached?: (() => void) | undefined
  /** Which part of the rows, the last ones, counts as the end. */
  loadThresholdPercentage?: number
  /** The list goes there whenever this names another row or another way. */
  scrollToIndex?: { index: number; options?: ScrollToOptions } | undefined
  showLoaderFooter?: boolean
}

/** Any number of rows, each as high as it is. Only those in view are drawn, and the one that has the focus. */
export function ScrollingList<Item>({
  itemData,
  onBuildItemContent,
  selectedItemIndex,
  getItemKey,
  itemSpacing,
  onEndReached,
  loadThresholdPercentage = 0.1,
  scrollToIndex,
  showLoaderFooter = true,
  className,
  ...attributes
}: ScrollingListProps<Item>) {
  const scroller = useRef<HTMLDivElement>(null)
  const count = itemData.length
  const virtualizer = useVirtualizer<HTMLDivElement, HTMLLIElement>({
    count,
    getScrollElement: () => scroller.current,
    getItemKey: useCallback(
      (index: number) => {
        const item = itemData[index]
        return (item === undefined ? undefined : getItemKey?.(item, index)) ?? index
      },
      [itemData, getItemKey],
    ),
    estimateSize: () => ESTIMATED_ROW_HEIGHT,
    overscan: ROWS_BEYOND_VIEW,
    observeElementRect: observeViewport,
    rangeExtractor: range => drawAlso(findFocusedRow(scroller.current, range.count), range),
  })
  const drawn = virtualizer.getVirtualItems()

  const lastCall = useRef({ at: Number.NEGATIVE_INFINITY, count: 0 })
  const reachEnd = useEffectEvent(() => {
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

  return (
    <ScrollContainer
      {...attributes}
      ref={scroller}
      data-scrolling-list
      className={classNames(styles.list, className)}
    >
      <ul className={styles.rows} style={{ height: virtualizer.getTotalSize() }}>
        {drawn.map(({ key, index, start }) => {
          const item = itemData[index]
          return (
            item !== undefined && (
              <Row
                key={key}
                ref={virtualizer.measureElement}
                index={index}
                item={item}
                isSelected={index === selectedItemIndex}
                count={count}
                build={onBuildItemContent}
                style={{ top: start, paddingTop: index > 0 ? itemSpacing : undefined }}
              />
            )
          )
        })}
      </ul>
      {showLoaderFooter && (
        <div className={styles.footer}>
          <Spinner size="sm" />
        </div>
      )}
    </ScrollContainer>
  )
}

interface RowProps<Item> {
  ref: Ref<HTMLLIElement>
  index: number
  item: Item
  isSelected: boolean
  count: number
  build: BuildRow<Item>
  style: CSSProperties
}

/** What stands in a row is drawn again only when something of the row has changed, not while the list scrolls. */
function Row<Item>({ index, item, isSelected, count, build, ...attributes }: RowProps<Item>) {
  const content = useMemo(() => build(index, item, isSelected), [build, index, item, isSelected])
  return (
    <li
      {...attributes}
      data-index={index}
      aria-posinset={index + 1}
      aria-setsize={count}
      className={classNames(SCROLLING_LIST_ITEM_CLASS, styles.row)}
    >
      {content}
    </li>
  )
}

/** A row that left the page with the focus in it would take the focus along. */
function findFocusedRow(list: Element | null, count: number): number | undefined {
  const focused = document.activeElement
  if (!list?.contains(focused)) return
  const index = Number(focused?.closest<HTMLElement>('[data-index]')?.dataset.index)
  return index < count ? index : undefined
}
