import { memo } from 'react'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import type { CommonComboboxProps } from './base-combobox'
import { Combobox } from './combobox'
import { CANADIAN_PROVINCES, type StateProvinceOption, US_STATES, US_TERRITORIES } from './state-provinces'

interface StateProvinceComboboxProps extends CommonComboboxProps {
  /** With `phoneNumber` Puerto Rico is one of the states and the other territories are left out. */
  variant?: 'phoneNumber' | 'address'
  /** A two-letter code, or an empty string. */
  value: string
  onValueChange: (code: string) => void
  /** Lets the search find an option for no selection. */
  allowEmpty?: boolean
  emptyOptionLabel?: string
  emptySearchMessage?: string
  sectionLabels?: { unitedStates?: string; usTerritories?: string; canada?: string }
  /** The typed text is cleared whenever this value changes. */
  resetSearchKey?: string | number
}

export const StateProvinceCombobox = memo(function StateProvinceCombobox({
  variant = 'address',
  value,
  onValueChange,
  allowEmpty = false,
  emptyOptionLabel = '----------',
  emptySearchMessage = 'No matches',
  sectionLabels = {},
  resetSearchKey,
  ...field
}: StateProvinceComboboxProps) {
  const {
    unitedStates = 'United States',
    usTerritories = 'U.S. territories',
    canada = 'Canada',
  } = sectionLabels
  const options =
    variant === 'phoneNumber'
      ? [...addSection(unitedStates, US_STATES), ...addSection(canada, CANADIAN_PROVINCES)]
      : [
          ...addSection(
            unitedStates,
            US_STATES.filter(state => state.value !== 'PR'),
          ),
          ...addSection(usTerritories, US_TERRITORIES),
          ...addSection(canada, CANADIAN_PROVINCES),
        ]
  const findRows = (search: string) => {
    const none = { value: '', label: emptyOptionLabel, section: undefined }
    return (search && allowEmpty ? [none, ...options] : options)
      .filter(option => someTextMatchesSearch(search, option.label, option.value))
      .map(option => ({
        key: option.value,
        content: option.label,
        isSelected: option.value === value,
        section: search ? undefined : option.section,
      }))
  }
  return (
    <Combobox
      key={`${variant} ${resetSearchKey}`}
      {...field}
      // The stored value may be missing from the options.
      selectedText={options.find(option => option.value === value)?.label ?? value}
      emptyMessage={emptySearchMessage}
      findRows={findRows}
      onSelect={onValueChange}
      onClear={() => onValueChange('')}
    />
  )
})

function addSection(section: string, options: StateProvinceOption[]) {
  return options.map(option => ({ ...option, section }))
}
