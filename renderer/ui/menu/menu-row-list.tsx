// The rows of a menu or listbox. Only the rows in view and the active row are rendered.
import { useVirtualizer } from '@tanstack/react-virtual'
import {
  type HTMLAttributes,
  type MouseEvent,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react'
import { getRenderedRowIndexes, observeScrollerSize } from '@/ui/scroll/rendered-rows'
import { classNames } from '@/ui/theme/class-names'
import type { ActiveMenuRowState } from './active-menu-row'
import type { MenuRowDefinition } from './menu-row'
import styles from './menu-row-list.module.css'
import { MenuRowView } from './menu-row-view'

const ROW_HEIGHT = 40
const GAP = 4
const ROWS_BEYOND_VIEW = 12

interface RowListProps extends HTMLAttributes<HTMLDivElement> {
  id: string
  role: 'menu' | 'listbox'
  rows: readonly MenuRowDefinition[]
  active: ActiveMenuRowState
  onRowSelect: (index: number) => void
  /** The list takes the focus and passes it to the active row. By default, another element handles the keys. */
  hasFocus?: boolean
  /** Several rows can be selected, so each one shows a checkbox. */
  isMultiple?: boolean | undefined
  maxHeight?: string | number | undefined
  /** The number of rows, including those that have not loaded yet. */
  total?: number | undefined
  /** Called each time that the last row is rendered, for example to load more rows. */
  onEndReached?: (() => void) | undefined
}

export function MenuRowList({
  id,
  role,
  rows,
  active,
  onRowSelect,
  hasFocus = false,
  isMultiple = false,
  maxHeight = '30vh',
  total = rows.length,
  onEndReached,
  className,
  children,
  ...attributes
}: RowListProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    getItemKey: useCallback((index: number) => rows[index]?.key ?? index, [rows]),
    estimateSize: () => ROW_HEIGHT,
    gap: GAP,
    paddingStart: GAP,
    paddingEnd: GAP,
    overscan: ROWS_BEYOND_VIEW,
    indexAttribute: 'data-menu-index',
    observeElementRect: observeScrollerSize,
    rangeExtractor: range => getRenderedRowIndexes([active.index], range),
  })
  const virtualItems = virtualizer.getVirtualItems()
  const renderedRows = virtualItems.map(({ index, start }, at) => ({
    index,
    // Height of the rows that are not rendered above this one.
    space: start - (virtualItems[at - 1]?.end ?? 0),
  }))

  useLayoutEffect(() => {
    if (hasFocus) scroller.current?.focus({ preventScroll: true })
  }, [hasFocus])

  const reachEnd = useEffectEvent(() => onEndReached?.())
  const isEndRendered = renderedRows.some(item => item.index === rows.length - 1)
  useEffect(() => {
    if (isEndRendered && rows.length > 0) reachEnd()
  }, [isEndRendered, rows.length])

  const renderRow = ({ index, space }: RenderedRow) => {
    const row = rows[index]
    if (!row) return null
    const isFirstOfSection = row.section !== undefined && row.section !== rows[index - 1]?.section
    return (
      <div
        key={row.key}
        ref={virtualizer.measureElement}
        data-menu-index={index}
        className={styles.slot}
        style={{ marginTop: space }}
      >
        {isFirstOfSection && (
          <p className={styles.heading} aria-hidden>
            {row.section}
          </p>
        )}
        <MenuRowView
          id={getMenuRowId(id, index)}
          role={role === 'menu' ? 'menuitem' : 'option'}
          row={row}
          aria-posinset={index + 1}
          aria-setsize={total}
          isActive={index === active.index}
          isInView={active.isByKeyboard && index === active.index}
          hasFocus={hasFocus && index === active.index}
          isMultiple={isMultiple}
        />
      </div>
    )
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it has the role `menu` or `listbox`
    <div
      {...attributes}
      ref={scroller}
      id={id}
      role={role}
      {...(isMultiple && { 'aria-multiselectable': true })}
      tabIndex={hasFocus && active.index < 0 ? 0 : -1}
      onKeyDown={hasFocus ? active.onKeyDown : undefined}
      onMouseMove={event => {
        const index = getRowIndex(event)
        if (index !== undefined) active.activate(index)
      }}
      onMouseDown={event => {
        // The element that handles the keys must keep the focus.
        if (getRowIndex(event) !== undefined) event.preventDefault()
      }}
      onClick={event => {
        const index = getRowIndex(event)
        if (index !== undefined && !rows[index]?.isDisabled) onRowSelect(index)
      }}
      className={classNames(styles.list, className)}
      style={{ maxHeight }}
    >
      <div className={styles.rows} style={{ height: virtualizer.getTotalSize() }}>
        {groupBySection(renderedRows, index => rows[index]?.section).map(({ section, items }) =>
          section === undefined ? (
            items.map(renderRow)
          ) : (
            // biome-ignore lint/a11y/useSemanticElements: a group of options, not of fields
            <div key={section} role="group" aria-label={section}>
              {items.map(renderRow)}
            </div>
          ),
        )}
      </div>
      {children}
    </div>
  )
}

/** Returns the element id of a row, for `aria-activedescendant`. */
export function getMenuRowId(listId: string, index: number): string | undefined {
  return index < 0 ? undefined : `${listId}-option-${index}`
}

/** Returns the index of the row under the pointer, or `undefined` for headings and the space between rows. */
function getRowIndex({ target }: MouseEvent): number | undefined {
  const row = target instanceof Element ? target.closest(':is([role=menuitem], [role=option])') : null
  const index = row?.closest<HTMLElement>('[data-menu-index]')?.dataset.menuIndex
  return index === undefined ? undefined : Number(index)
}

interface RenderedRow {
  index: number
  space: number
}

function groupBySection(renderedRows: RenderedRow[], getSection: (index: number) => string | undefined) {
  const groups: { section: string | undefined; items: RenderedRow[] }[] = []
  for (const item of renderedRows) {
    const section = getSection(item.index)
    const group = groups.at(-1)
    if (group && group.section === section) group.items.push(item)
    else groups.push({ section, items: [item] })
  }
  return groups
}
