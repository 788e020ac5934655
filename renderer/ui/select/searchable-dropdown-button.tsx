import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useDebouncedCallback } from '@/core/page/debounce'
import { TextButton, type TextButtonProps, TextButtonVariant } from '../button/text-button'
import { useTooltip } from '../button/use-tooltip'
import type { MenuItemDefinition } from '../menu/anchored-menu'
import { type CommonMenuButtonProps, useMenu } from '../menu/use-menu'

const SEARCH_DELAY_MS = 300

interface SearchableDropdownButtonProps<Value>
  extends CommonMenuButtonProps<Value>,
    Pick<TextButtonProps, 'leftIcon' | 'rightIcon' | 'variant'> {
  /** The text of the button while nothing is selected. */
  children?: ReactNode
  /** The placeholder of the search field. */
  placeholder?: string
  /** Shown while there are no items, such as the state of a pending search. */
  emptyMessage?: string
  tooltipLabel?: ReactNode
  /** The item that is selected at first. By default, it is the first item that loads. */
  defaultItem?: MenuItemDefinition<Value> | undefined
  onButtonClick?: () => void
  onScrollEndReached?: () => void
  /** Called with the typed text once the user pauses, and with an empty text when the menu closes. */
  onSearchChanged?: (term: string) => void
}

/** A button that looks like a link and opens a long list with a search field. The caller searches and loads items. */
export function SearchableDropdownButton<Value>({
  children,
  placeholder,
  emptyMessage,
  tooltipLabel,
  variant = TextButtonVariant.Gray_900,
  leftIcon,
  rightIcon,
  items,
  defaultItem,
  onButtonClick,
  onSelect,
  onMenuOpenChange,
  onScrollEndReached,
  onSearchChanged,
  menuOptions,
}: SearchableDropdownButtonProps<Value>) {
  const { t } = useTranslation()
  const [selectedItem, setSelectedItem] = useState(defaultItem)
  const lastTerm = useRef('')
  const search = (term: string) => {
    if (term === lastTerm.current) return
    lastTerm.current = term
    onSearchChanged?.(term)
  }
  const searchDebounced = useDebouncedCallback(search, SEARCH_DELAY_MS)

  const selectFirst = useEffectEvent((first: MenuItemDefinition<Value>) => {
    if (selectedItem) return
    setSelectedItem(first)
    onSelect?.(first.value, 0)
  })
  useEffect(() => {
    if (items[0]) selectFirst(items[0])
  }, [items])

  const { isOpen, trigger, menu } = useMenu({
    items,
    menuOptions,
    onScrollEndReached,
    initialFocusIndex: items.findIndex(item => item.value === selectedItem?.value),
    isSelected: value => value === selectedItem?.value,
    onSelect: (value, index) => {
      setSelectedItem(items[index])
      onSelect?.(value, index)
    },
    onMenuOpenChange: isOpening => {
      const result = onMenuOpenChange?.(isOpening)
      if (!isOpening) {
        // Replaces a search that is still delayed.
        searchDebounced('')
        search('')
      }
      return result
    },
    search: {
      placeholder: placeholder ?? t('form.placeholder.searchNumbers', 'Search Numbers'),
      onChange: text => searchDebounced(text.trim()),
      emptyMessage,
    },
  })
  const tooltip = useTooltip(
    {
      ...trigger,
      onClick: () => {
        trigger.onClick()
        onButtonClick?.()
      },
    },
    { content: tooltipLabel, disabled: isOpen },
  )
  return (
    <>
      <TextButton
        ref={trigger.ref}
        iconSize="0.75rem"
        textButtonProps={tooltip.trigger}
        {...{ variant, leftIcon, rightIcon }}
      >
        {selectedItem?.buttonLabel ?? selectedItem?.content ?? children ?? placeholder}
      </TextButton>
      {tooltip.bubble}
      {menu}
    </>
  )
}
