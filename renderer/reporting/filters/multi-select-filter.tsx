// Filters a report by phone numbers or extensions.
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useDebouncedCallback } from '@/core/page/debounce'
import { useBreakpoint } from '@/core/page/window-size'
import { FilterChips } from '@/ui/filter/filter-chips'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MultiDropdown } from '@/ui/select/multi-dropdown'
import { FilterField } from './filter-field'
import styles from './filters.module.css'

const MOST_CHOSEN = 50
/** Several choices in quick succession cause one request. */
const APPLY_AFTER_MS = 800

const MOST_CHIPS = { xs: 1, sm: 1, md: 2, lg: 3, xl: 4, '2xl': 4 }

interface Choice {
  value: string
  label: string
  /** Second line, below the label. */
  detail?: string
  /** For chips, if the label is too long. */
  shortLabel?: string
}

interface ChoiceFilterProps {
  label: string
  /** Shown while nothing is selected. */
  placeholder: string
  /** Undefined while they load. */
  choices: readonly Choice[] | undefined
  /** Whether the choices failed to load. */
  isMissing?: boolean
  /** Called when the user opens the list after the choices failed to load. */
  onAskAgain?: () => void
  chosen: readonly string[]
  /** Labels a selected value that is no longer among the choices. */
  getLabel?: (value: string) => string
  onChange: (chosen: string[]) => void
  summarize: (count: number) => string
}

export function MultiSelectFilter({
  label,
  placeholder,
  choices,
  isMissing = false,
  onAskAgain,
  chosen,
  getLabel = value => value,
  onChange,
  summarize,
}: ChoiceFilterProps) {
  const { t } = useTranslation()
  const breakpoint = useBreakpoint()
  const [pending, setPending] = useState<string[]>()
  const apply = useDebouncedCallback((next: string[]) => {
    setPending(undefined)
    onChange(next)
  }, APPLY_AFTER_MS)
  const change = (next: string[]) => {
    setPending(next)
    apply(next)
  }
  const shown = pending ?? chosen
  const known = new Map(choices?.map(choice => [choice.value, choice]))
  return (
    <FilterField
      label={label}
      note={shown.length >= MOST_CHOSEN && t('reportingFilters.maxPhoneNumbers', { max: MOST_CHOSEN })}
    >
      {labelId =>
        choices || isMissing ? (
          <>
            <MultiDropdown
              width="12.5rem"
              labelledBy={labelId}
              placeholder={placeholder}
              items={(choices ?? []).map(({ value, label, detail }) => ({
                value,
                buttonLabel: label,
                searchLabel: `${label} ${detail ?? ''} ${value}`,
                content: <MenuListItem primaryText={label} secondaryText={detail} />,
              }))}
              selectedValues={shown}
              onSelectionChange={change}
              maxSelection={MOST_CHOSEN}
              onOpen={() => isMissing && onAskAgain?.()}
              menuOptions={{ width: '18.75rem', maxHeight: '35vh' }}
              header={isMissing && <p role="alert">{t('common.genericError')}</p>}
            />
            <FilterChips
              chosen={shown.map(value => {
                const { label = getLabel(value), shortLabel = label } = known.get(value) ?? {}
                return { key: value, title: label, shortTitle: shortLabel }
              })}
              mostChips={MOST_CHIPS[breakpoint]}
              summary={summarize(shown.length)}
              onChange={change}
            />
          </>
        ) : (
          <div className={styles.waiting} aria-hidden />
        )
      }
    </FilterField>
  )
}
