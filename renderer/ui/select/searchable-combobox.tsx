/*
 * Offers a fixed list of options in a `Combobox` and filters them locally, by label or by search
 * text. The caller holds the selection in `value`, and an empty string stands for none in both
 * `value` and `onChange`.
 */
import { type MenuRowDefinition, someTextMatchesSearch } from '@/ui/menu/menu-row'
import type { CommonComboboxProps } from './base-combobox'
import { Combobox } from './combobox'

interface SearchableComboboxOption {
  id: string
  label: string
  /** The text to search instead of the label. */
  searchText?: string
}

/**
 * The key of the row for no selection, turned back into an empty string when chosen. An option
 * with this id could not be selected.
 */
const SEARCHABLE_COMBOBOX_NONE_ID = '__searchable_combobox_none__'

interface SearchableComboboxProps extends CommonComboboxProps {
  options: readonly SearchableComboboxOption[]
  /** The id of the selected option, or an empty string. */
  value: string
  onChange: (id: string) => void
  searchAriaLabel?: string
  emptyMessage?: string
  /** Adds a first row with this label, which stands for no selection. */
  noneOptionLabel?: string | undefined
  disabled?: boolean
  width?: string | number
}

export function SearchableCombobox({
  options,
  value,
  onChange,
  searchAriaLabel,
  emptyMessage = 'No matches',
  noneOptionLabel,
  inputProps,
  ...field
}: SearchableComboboxProps) {
  // A `value` that matches no option leaves the text of the field empty.
  const selectedOption = options.find(option => option.id === value)
  // Passed apart from the found rows, so the filter above the options doesn't apply to it.
  const noneRow: MenuRowDefinition | undefined = noneOptionLabel
    ? { key: SEARCHABLE_COMBOBOX_NONE_ID, content: noneOptionLabel, isSelected: !value }
    : undefined
  return (
    <Combobox
      {...field}
      inputProps={{ 'aria-label': searchAriaLabel, ...inputProps }}
      selectedText={selectedOption?.label ?? ''}
      emptyMessage={emptyMessage}
      noneRow={noneRow}
      findRows={search =>
        options
          .filter(({ label, searchText = label }) => someTextMatchesSearch(search, searchText))
          .map(({ id, label }) => ({ key: id, content: label, isSelected: id === value }))
      }
      onSelect={key => onChange(key === SEARCHABLE_COMBOBOX_NONE_ID ? '' : key)}
    />
  )
}
