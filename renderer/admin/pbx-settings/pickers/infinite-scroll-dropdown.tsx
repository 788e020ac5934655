import { useTranslation } from 'react-i18next'
import { Dropdown } from '@/ui/select/dropdown'
import { Text, TextVariant } from '@/ui/text/text'

interface Choice<Value> {
  value: Value
  label: string
}

interface PagedDropdownProps<Value> {
  /** The options that have been loaded so far. */
  choices: readonly Choice<Value>[] | undefined
  /** The selected option, which may not be loaded yet. */
  chosen: Choice<Value> | undefined
  hasFailed: boolean
  onChoose: (value: Value) => void
  onEndReached: () => void
  onOpenChange: (isOpen: boolean) => void
  /** `undefined` if there are too few options to need a search. */
  search: { placeholder: string; onChange: (text: string) => void } | undefined
  placeholder: string
  texts: { loading: string; nothing: string }
}

/** A dropdown that loads more options while the user scrolls. */
export function InfiniteScrollDropdown<Value>({
  choices,
  chosen,
  hasFailed,
  onChoose,
  onEndReached,
  onOpenChange,
  search,
  placeholder,
  texts,
}: PagedDropdownProps<Value>) {
  const { t } = useTranslation()
  const items = (choices ?? []).map(({ value, label }) => ({ value, content: label }))
  const isLoaded = items.some(({ value }) => value === chosen?.value)
  const missing = chosen && !isLoaded ? [{ value: chosen.value, content: chosen.label, hide: true }] : []
  const message = choices ? choices.length === 0 && texts.nothing : texts.loading
  return (
    <Dropdown
      items={[...items, ...missing]}
      {...(chosen ? { selectedValue: chosen.value } : { selectedIndex: -1 })}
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
      onSelect={onChoose}
    />
  )
}
