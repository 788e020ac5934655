import { type KeyboardEvent, type ReactNode, type RefObject, useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { classNames } from '../theme/class-names'
import { useActiveMenuRow } from './active-menu-row'
import styles from './anchored-menu.module.css'
import { ListSearchField } from './list-search-field'
import { MenuListItem } from './menu-list-item'
import { getMenuRowText, type MenuRowDefinition, someTextMatchesSearch } from './menu-row'
import { MenuRowList } from './menu-row-list'
import { type MenuPlacement, Popup } from './popup'

export interface MenuItemDefinition<Value = unknown> {
  value: Value
  /** A string is shown as the primary text of a `MenuListItem`. */
  content: ReactNode
  /** Hides the item without changing the indexes of the others. */
  hide?: boolean
  clickDisabled?: boolean
  /** Called after the `onSelect` of the menu. */
  onSelect?: (value: Value, index: number) => void
  /** The text of the menu's button while this item is selected. */
  buttonLabel?: ReactNode
  /** The text that typing and searching match. By default, it is the text of the content. */
  searchLabel?: string
  /** The heading above this item and the adjacent items of the same section. */
  section?: string
}

/** The size and the position of a menu. */
export interface MenuLayoutOptions {
  /** By default, the menu is as wide as its anchor. */
  width?: string | number
  /** Used instead of `width` for a menu that grows with its longest text, which depends on the language. */
  minWidth?: string | number
  placement?: MenuPlacement
  maxHeight?: string | number
}

interface AnchoredMenuProps<Value> {
  items: readonly MenuItemDefinition<Value>[]
  /** The element beside which the menu opens. */
  anchorRef: RefObject<HTMLElement | null>
  onSelect?: ((value: Value, index: number) => void) | undefined
  /** The caller must move the focus to the anchor if the reason is `escape` or `tab`. */
  onClose: (reason: 'escape' | 'tab' | 'outside') => void
  onScrollEndReached?: (() => void) | undefined
  options?: MenuLayoutOptions | undefined
  /** The id of the list of items, for `aria-controls` of the anchor. */
  id?: string
  /** The id of the element that labels the menu. */
  labelledBy?: string | undefined
  /** Index of the item that is active at first. By default, it is the first one, or none in a menu with a search. */
  initialFocusIndex?: number | undefined
  /** Returns whether a value is selected. With this function, the menu offers options instead of actions. */
  isSelected?: ((value: Value) => boolean) | undefined
  /** Several values can be selected. */
  isMultiple?: boolean | undefined
  search?: MenuSearchOptions | undefined
  header?: ReactNode
  headerWrapperVariant?: 'divided'
}

/** A search field at the top of a menu. It keeps the focus while the arrow keys move through the items. */
export interface MenuSearchOptions {
  placeholder?: string
  /** Called with each new text if the caller searches. Without it, the menu shows the items that contain the text. */
  onChange?: (text: string) => void
  /** Shown while there are no items, such as the state of a pending search. By default, it reports no results. */
  emptyMessage?: string | undefined
  /** Returns the values that match the text, if comparing texts isn't enough. */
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
  const generatedId = useId()
  const listId = id ?? generatedId
  const [text, setText] = useState('')
  const entries = useMemo(() => toEntries(items, isSelected), [items, isSelected])
  const shown = useMemo(() => {
    if (search?.onChange) return entries
    const found = search?.find?.(text)
    return entries.filter(({ item, row }) =>
      found ? found.includes(item.value) : someTextMatchesSearch(text, getMenuRowText(row)),
    )
  }, [entries, search?.onChange, search?.find, text])
  const rows = useMemo(() => shown.map(({ row }) => row), [shown])
  const selectRow = (rowIndex: number) => {
    const entry = shown[rowIndex]
    if (!entry) return
    onSelect?.(entry.item.value, entry.index)
    entry.item.onSelect?.(entry.item.value, entry.index)
  }
  const keyboard = useActiveMenuRow({
    rows,
    initialIndex: shown.findIndex(({ index }) => index === initialFocusIndex),
    // If the caller searches, the items may still belong to the previous text. Enter must not select one of them.
    fallbackIndex: search && (search.onChange || !text) ? -1 : 0,
    onSelect: selectRow,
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
        <ListSearchField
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
        <MenuRowList
          id={listId}
          role={role}
          aria-labelledby={labelledBy}
          maxHeight={options.maxHeight}
          onRowSelect={selectRow}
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

function toEntries<Value>(
  items: readonly MenuItemDefinition<Value>[],
  isSelected?: (value: Value) => boolean,
) {
  const keys = new Set<string>()
  return items.flatMap((item, index) => {
    if (item.hide) return []
    const name = typeof item.value === 'object' ? `#${index}` : String(item.value)
    const key = keys.has(name) ? `#${index}` : name
    keys.add(key)
    const row: MenuRowDefinition = {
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
