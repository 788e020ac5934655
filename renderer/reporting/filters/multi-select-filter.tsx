// Filters a report by phone numbers or extensions.
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useDebouncedCallback } from '@/core/page/debounce'
import { useBreakpoint } from '@/core/page/window-size'
import { FilterChips } from '@/ui/filter/filter-chips'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MultiDropdown } from '@/ui/select/multi-dropdown'
import { FilterFieldLayout } from './filter-field-layout'
import styles from './filters.module.css'

const MAX_SELECTED = 50
/** Several choices in quick succession cause one request. */
const APPLY_DELAY_MS = 800

const MAX_CHIPS = { xs: 1, sm: 1, md: 2, lg: 3, xl: 4, '2xl': 4 }

interface FilterOption {
  value: string
  label: string
  /** Second line, below the label. */
  detail?: string
  /** For chips, if the label is too long. */
  shortLabel?: string
}

interface MultiSelectFilterProps {
  label: string
  /** Shown while nothing is selected. */
  placeholder: string
  /** Undefined while they load. */
  options: readonly FilterOption[] | undefined
  /** Whether the choices failed to load. */
  hasFailed?: boolean
  /** Called when the user opens the list after the choices failed to load. */
  onRetry?: () => void
  selected: readonly string[]
  /** Labels a selected value that is no longer among the choices. */
  getLabel?: (value: string) => string
  onChange: (selected: string[]) => void
  formatSummary: (count: number) => string
}

export function MultiSelectFilter({
  label,
  placeholder,
  options,
  hasFailed = false,
  onRetry,
  selected,
  getLabel = value => value,
  onChange,
  formatSummary,
}: MultiSelectFilterProps) {
  const { t } = useTranslation()
  const breakpoint = useBreakpoint()
  const [pending, setPending] = useState<string[]>()
  const apply = useDebouncedCallback((next: string[]) => {
    setPending(undefined)
    onChange(next)
  }, APPLY_DELAY_MS)
  const change = (next: string[]) => {
    setPending(next)
    apply(next)
  }
  const shownValues = pending ?? selected
  const optionsByValue = new Map(options?.map(option => [option.value, option]))
  return (
    <FilterFieldLayout
      label={label}
      note={
        shownValues.length >= MAX_SELECTED && t('reportingFilters.maxPhoneNumbers', { max: MAX_SELECTED })
      }
    >
      {labelId =>
        options || hasFailed ? (
          <>
            <MultiDropdown
              width="12.5rem"
              labelledBy={labelId}
              placeholder={placeholder}
              items={(options ?? []).map(({ value, label, detail }) => ({
                value,
                buttonLabel: label,
                searchLabel: `${label} ${detail ?? ''} ${value}`,
                content: <MenuListItem primaryText={label} secondaryText={detail} />,
              }))}
              selectedValues={shownValues}
              onSelectionChange={change}
              maxSelection={MAX_SELECTED}
              onOpen={() => hasFailed && onRetry?.()}
              menuOptions={{ width: '18.75rem', maxHeight: '35vh' }}
              header={hasFailed && <p role="alert">{t('common.genericError')}</p>}
            />
            <FilterChips
              selectedFilters={shownValues.map(value => {
                const { label = getLabel(value), shortLabel = label } = optionsByValue.get(value) ?? {}
                return { key: value, title: label, shortTitle: shortLabel }
              })}
              maxChips={MAX_CHIPS[breakpoint]}
              summary={formatSummary(shownValues.length)}
              onChange={change}
            />
          </>
        ) : (
          <div className={styles.waiting} aria-hidden />
        )
      }
    </FilterFieldLayout>
  )
}
