import { type ComponentProps, type ReactNode, useCallback, useMemo } from 'react'
import { classNames } from '../theme/class-names'
import styles from './grouped-scrolling-list.module.css'
import { ScrollingList } from './scrolling-list'

type Entry<Item> = { heading: string } | { item: Item; index: number }

interface GroupedScrollingListProps<Item>
  extends Omit<
    ComponentProps<typeof ScrollingList<Item>>,
    'itemData' | 'headingIndexes' | 'getItemKey' | 'scrollToIndex'
  > {
  /** The items of each heading, in the order in which they are shown. */
  groups: ReadonlyMap<string, readonly Item[]>
  getItemKey: (item: Item) => string | number
  /** Returns the element at the end of a heading, such as a button. */
  buildHeadingAction?: (heading: string) => ReactNode
  /** The item that the list scrolls to. Like `selectedItemIndex`, this index doesn't count headings. */
  firstShownItemIndex?: number | undefined
}

/** A virtual list with headings. The heading of the first items in view stays at the top. */
export function GroupedScrollingList<Item>({
  groups,
  selectedItemIndex = -1,
  firstShownItemIndex = -1,
  onBuildItemContent,
  getItemKey,
  buildHeadingAction,
  className,
  ...list
}: GroupedScrollingListProps<Item>) {
  const entries = useMemo(() => toEntries(groups), [groups])
  const headingIndexes = useMemo(
    () => entries.flatMap((entry, index) => ('heading' in entry ? [index] : [])),
    [entries],
  )
  const buildRow = useCallback(
    (_index: number, entry: Entry<Item>, isSelected: boolean): ReactNode =>
      'heading' in entry ? (
        <div className={styles.heading}>
          <h2>{entry.heading}</h2>
          {buildHeadingAction?.(entry.heading)}
        </div>
      ) : (
        onBuildItemContent(entry.index, entry.item, isSelected)
      ),
    [onBuildItemContent, buildHeadingAction],
  )
  const getRowIndex = (itemIndex: number) =>
    itemIndex < 0 ? -1 : entries.findIndex(entry => 'item' in entry && entry.index === itemIndex)
  const firstShown = getRowIndex(firstShownItemIndex)
  return (
    <ScrollingList
      {...list}
      className={classNames(styles.list, className)}
      itemData={entries}
      headingIndexes={headingIndexes}
      selectedItemIndex={getRowIndex(selectedItemIndex)}
      getItemKey={entry => ('heading' in entry ? `heading ${entry.heading}` : getItemKey(entry.item))}
      onBuildItemContent={buildRow}
      // The heading covers the topmost row, so the list scrolls to the row above.
      scrollToIndex={firstShown > 0 ? { index: firstShown - 1, options: { align: 'start' } } : undefined}
    />
  )
}

function toEntries<Item>(groups: ReadonlyMap<string, readonly Item[]>): Entry<Item>[] {
  let index = 0
  return [...groups].flatMap(([heading, items]) => [
    { heading },
    ...items.map(item => ({ item, index: index++ })),
  ])
}
