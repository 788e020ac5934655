import { useTranslation } from 'react-i18next'
import { Dropdown } from '@/ui/select/dropdown'
import { Text, TextVariant } from '@/ui/text/text'

interface DropdownOption<Value> {
  value: Value
  label: string
}

interface InfiniteScrollDropdownProps<Value> {
  /** The options that have been loaded so far. */
  options: readonly DropdownOption<Value>[] | undefined
  /** The selected option, which may not be loaded yet. */
  selected: DropdownOption<Value> | undefined
  hasFailed: boolean
  onSelect: (value: Value) => void
  onEndReached: () => void
  onOpenChange: (isOpen: boolean) => void
  /** `undefined` if there are too few options to need a search. */
  search: { placeholder: string; onChange: (text: string) => void } | undefined
  placeholder: string
  texts: { loading: string; empty: string }
}

/** A dropdown that loads more options while the user scrolls. */
export function InfiniteScrollDropdown<Value>({
  options,
  selected,
  hasFailed,
  onSelect,
  onEndReached,
  onOpenChange,
  search,
  placeholder,
  texts,
}: InfiniteScrollDropdownProps<Value>) {
  const { t } = useTranslation()
  const items = (options ?? []).map(({ value, label }) => ({ value, content: label }))
  const isLoaded = items.some(({ value }) => value === selected?.value)
  const missingItems =
    selected && !isLoaded ? [{ value: selected.value, content: selected.label, hide: true }] : []
  const message = options ? options.length === 0 && texts.empty : texts.loading
  return (
    <Dropdown
      items={[...items, ...missingItems]}
      {...(selected ? { selectedValue: selected.value } : { selectedIndex: -1 })}
      placeholder={placeholder}
      searchable={false}
      search={search}
      header={
        (hasFailed || message) && (
          <Text fontStyle={TextVariant.Small} role="status">
            {hasFailed ? t('common.genericError') : message}
          </Text>
        )
      }
      onMenuOpenChange={onOpenChange}
      onScrollEndReached={onEndReached}
      onSelect={onSelect}
    />
  )
}
