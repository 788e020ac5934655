import { type KeyboardEvent, type ReactNode, type RefObject, useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { classNames } from '../theme/class-names'
import { useActiveRow } from './active-row'
import styles from './anchored-menu.module.css'
import { ListSearch } from './list-search'
import { MenuListItem } from './menu-list-item'
import { type MenuPlacement, Popup } from './popup'
import { getRowText, matchesSearch, type Row } from './row'
import { RowList } from './row-list'

export interface MenuItem<Value = unknown> {
  value: Value
  /** A plain text becomes the primary text of a `MenuListItem`. */
  content: ReactNode
  /** Stays in the list, so that the others keep their index, but is not shown. */
  hide?: boolean
  clickDisabled?: boolean
  /** Called after the menu's own. */
  onSelect?: (value: Value, index: number) => void
  /** What the button shows while this is the chosen item. */
  buttonLabel?: ReactNode
  /** What typing and searching find it by, where that is not its content. */
  searchLabel?: string
  /** The heading that it stands under, with its neighbours of the same section. */
  section?: string
}

export interface MenuOptions {
  /** That of the anchor unless given. */
  width?: string | number
  /** Replaces `width` in a menu that becomes wider with its longest text, as translations need it. */
  minWidth?: string | number
  placement?: MenuPlacement
  maxHeight?: string | number
}

interface AnchoredMenuProps<Value> {
  items: readonly MenuItem<Value>[]
  /** What it hangs on. */
  anchorRef: RefObject<HTMLElement | null>
  onSelect?: ((value: Value, index: number) => void) | undefined
  /** After Escape and Tab the anchor is to have the focus. */
  onClose: (reason: 'escape' | 'tab' | 'outside') => void
  onScrollEndReached?: (() => void) | undefined
  options?: MenuOptions | undefined
  /** The id of the list, which the anchor controls. */
  id?: string
  /** The id of what names the menu. */
  labelledBy?: string | undefined
  /** The row that is reached at first; otherwise the first one, or with a search none. */
  initialFocusIndex?: number | undefined
  /** Which values are chosen: the menu is then a list to choose from, not of things to do. */
  isSelected?: ((value: Value) => boolean) | undefined
  /** Any number of values may be chosen. */
  isMultiple?: boolean | undefined
  search?: MenuSearch | undefined
  header?: ReactNode
  headerWrapperVariant?: 'divided'
}

/** A search box at the top of a menu. It has the focus, and the arrow keys lead through the rows. */
export interface MenuSearch {
  placeholder?: string
  /** Finds the items elsewhere; without it those that contain the text are shown. */
  onChange?: (text: string) => void
  /** What a search elsewhere has come to while there is nothing to choose; usually that nothing was found. */
  emptyMessage?: string | undefined
  /** The values that the text means, where it says more than its letters. */
  find?: (text: string) => readonly unknown[]
}

export function AnchoredMenu<Value>({
  items,
  anchorRef,
  onSelect,
  onClose,
  onScrollEndReached,
  options = {},
  id,
  labelledBy,
  initialFocusIndex,
  isSelected,
  isMultiple,
  search,
  header,
  headerWrapperVariant,
}: AnchoredMenuProps<Value>) {
  const { t } = useTranslation()
  const ownId = useId()
  const listId = id ?? ownId
  const [text, setText] = useState('')
  const entries = useMemo(() => readEntries(items, isSelected), [items, isSelected])
  const shown = useMemo(() => {
    if (search?.onChange) return entries
    const found = search?.find?.(text)
    return entries.filter(({ item, row }) =>
      found ? found.includes(item.value) : matchesSearch(text, getRowText(row)),
    )
  }, [entries, search?.onChange, search?.find, text])
  const rows = useMemo(() => shown.map(({ row }) => row), [shown])
  const choose = (rowIndex: number) => {
    const entry = shown[rowIndex]
    if (!entry) return
    onSelect?.(entry.item.value, entry.index)
    entry.item.onSelect?.(entry.item.value, entry.index)
  }
  const keyboard = useActiveRow({
    rows,
    initialIndex: shown.findIndex(({ index }) => index === initialFocusIndex),
    // What a search elsewhere has yet to replace is not chosen by a hasty Enter.
    fallbackIndex: search && (search.onChange || !text) ? -1 : 0,
    onChoose: choose,
    ...(search && { input: text }),
  })
  const active = {
    ...keyboard,
    onKeyDown: (event: KeyboardEvent) => (event.key === 'Tab' ? onClose('tab') : keyboard.onKeyDown(event)),
  }
  const role = search || isSelected ? 'listbox' : 'menu'
  const isEmpty = rows.length === 0
  return (
    <Popup
      anchorRef={anchorRef}
      placement={options.placement}
      width={options.width}
      minWidth={options.minWidth}
      onClose={onClose}
    >
      {search && (
        <ListSearch
          takesFocus
          placeholder={search.placeholder ?? t('dropdownSelect.placeholder')}
          text={text}
          onChange={next => {
            setText(next)
            search.onChange?.(next)
          }}
          {...{ listId, active }}
        />
      )}
      {header && (
        <div className={classNames(styles.header, headerWrapperVariant && styles[headerWrapperVariant])}>
          {header}
        </div>
      )}
      {(search || !isEmpty) && (
        <RowList
          id={listId}
          role={role}
          aria-labelledby={labelledBy}
          maxHeight={options.maxHeight}
          onChoose={choose}
          onEndReached={onScrollEndReached}
          hasFocus={!search}
          {...{ rows, active, isMultiple }}
        />
      )}
      {search && (
        <p role="status" className={styles.message}>
          {isEmpty &&
            (search.emptyMessage ?? (text.trim() && t('dropdownSelect.noResultsFound', 'No results found')))}
        </p>
      )}
    </Popup>
  )
}

function readEntries<Value>(items: readonly MenuItem<Value>[], isSelected?: (value: Value) => boolean) {
  const keys = new Set<string>()
  return items.flatMap((item, index) => {
    if (item.hide) return []
    const name = typeof item.value === 'object' ? `#${index}` : String(item.value)
    const key = keys.has(name) ? `#${index}` : name
    keys.add(key)
    const row: Row = {
      key,
      content: typeof item.content === 'string' ? <MenuListItem primaryText={item.content} /> : item.content,
      text: item.searchLabel,
      isDisabled: item.clickDisabled,
      section: item.section,
      isSelected: isSelected?.(item.value),
    }
    return [{ item, index, row }]
  })
}
