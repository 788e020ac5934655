import { type ComponentProps, type ReactNode, useState } from 'react'
import { appI18n } from '@/core/texts/app-i18n'
import { translateText } from '@/core/texts/translate-text'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import type { MenuItemDefinition, MenuLayoutOptions, MenuSearchOptions } from '../menu/anchored-menu'
import { useMenu } from '../menu/use-menu'
import { classNames } from '../theme/class-names'
import { useFieldAttributes } from './field-attributes'
import styles from './select-field.module.css'

const MAX_ITEMS_WITHOUT_SEARCH = 10

interface DropdownItem<Value> extends MenuItemDefinition<Value> {
  /** Shown in the field while this item is selected. By default, it is the item's content. */
  selectedLabel?: ReactNode
}

interface DropdownProps<Value>
  extends Pick<
    ComponentProps<'button'>,
    'id' | 'aria-label' | 'aria-labelledby' | 'aria-invalid' | 'aria-describedby'
  > {
  /** A `content` that is a string may be a translation key. */
  items?: readonly DropdownItem<Value>[]
  placeholder?: string
  /** The selection, as a value or as an index. Without either, the field stores the selection itself. */
  selectedValue?: Value | undefined
  selectedIndex?: number | undefined
  /** Isn't called for the option that is already selected. */
  onSelect?: (value: Value, index: number) => void
  onScrollEndReached?: () => void
  menuOptions?: MenuLayoutOptions
  /** Shows a search field above the items. By default, long lists have one. */
  searchable?: boolean
  /** The search field with its own texts, or with its own way to find items. */
  search?: MenuSearchOptions | undefined
  /** Shown above the items. */
  header?: ReactNode
  onMenuOpenChange?: (isOpen: boolean) => void
  disabled?: boolean
}

/** A field for selecting one of several values. */
export function Dropdown<Value>({
  items = [],
  placeholder = '',
  selectedValue,
  selectedIndex,
  onSelect,
  onScrollEndReached,
  menuOptions,
  searchable = items.length > MAX_ITEMS_WITHOUT_SEARCH,
  search,
  header,
  onMenuOpenChange,
  disabled = false,
  id,
  ...names
}: DropdownProps<Value>) {
  const field = useFieldAttributes(id)
  const [lastIndex, setLastIndex] = useState(-1)
  const currentIndex =
    selectedValue === undefined
      ? (selectedIndex ?? lastIndex)
      : items.findIndex(item => item.value === selectedValue)
  const selectedItem = items[currentIndex]
  const { isOpen, trigger, menu } = useMenu({
    triggerId: field.id,
    items: () => items.map(item => ({ ...item, content: translateContent(item.content) })),
    initialFocusIndex: currentIndex,
    isSelected: value => value === selectedItem?.value && selectedItem !== undefined,
    onSelect: (value, index) => {
      if (index === currentIndex) return
      setLastIndex(index)
      onSelect?.(value, index)
    },
    search: search ?? (searchable ? {} : undefined),
    onScrollEndReached,
    menuOptions,
    header,
    onMenuOpenChange,
  })
  return (
    <>
      <button
        type="button"
        role="combobox"
        // The text of the button is the selection, so a field without a label is named by its placeholder.
        aria-label={field.id || names['aria-labelledby'] ? undefined : placeholder}
        {...field}
        {...names}
        {...trigger}
        {...(disabled && DISABLED_BUTTON_ATTRIBUTES)}
        aria-expanded={isOpen}
        className={styles.field}
      >
        <span className={classNames(styles.text, !selectedItem && styles.placeholder)}>
          {selectedItem
            ? (selectedItem.selectedLabel ?? translateContent(selectedItem.content))
            : placeholder}
        </span>
        {/* The chevrons of lucide. Their components would slow down tables with a select in each row. */}
        <svg viewBox="0 0 24 24" className={styles.chevron} aria-hidden>
          <path d={isOpen ? 'm18 15-6-6-6 6' : 'm6 9 6 6 6-6'} />
        </svg>
      </button>
      {menu}
    </>
  )
}

/**
 * Translates a content that is a translation key. `useTranslation` would make each select of a table much slower, and
 * isn't needed: after a change of the language, the parent also renders the select again.
 */
function translateContent(content: ReactNode): ReactNode {
  return typeof content === 'string' && appI18n.exists(content, { returnObjects: false })
    ? translateText(appI18n.t, content, content)
    : content
}
