import { X } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '../button/icon-button'
import { Tooltip } from '../button/tooltip'
import styles from './filter-chips.module.css'

interface SelectedFilter {
  key: string
  title: string
  /** Shown in place of a title that is too long. */
  shortTitle?: string
}

interface FilterChipsProps {
  selectedFilters: readonly SelectedFilter[]
  /** If more filters than this are selected, one chip stands for all of them. */
  maxChips: number
  /** Title of the chip that stands for all filters. */
  summary: string
  /** Called with the keys of the remaining filters. */
  onChange: (keys: string[]) => void
}

/**
 * Shows the selected filters of a list, each with a button to remove it. The element before the chips must be the
 * control that selects the filters, as it gets the focus after the last chip is removed.
 */
export function FilterChips({ selectedFilters, maxChips, summary, onChange }: FilterChipsProps) {
  const { t } = useTranslation()
  if (selectedFilters.length === 0) return null
  return (
    <ul className={styles.chips}>
      {selectedFilters.length > maxChips ? (
        <Chip
          title={summary}
          explanation={selectedFilters.map(({ title }) => title).join(', ')}
          removeLabel={t('missedCalls.filters.clearAll')}
          onRemove={() => onChange([])}
        />
      ) : (
        selectedFilters.map(({ key, title, shortTitle = title }) => (
          <Chip
            key={key}
            title={shortTitle}
            explanation={title}
            removeLabel={t('missedCalls.filters.removeFilter', { filter: title })}
            onRemove={() =>
              onChange(selectedFilters.map(filter => filter.key).filter(other => other !== key))
            }
          />
        ))
      )}
    </ul>
  )
}

interface ChipProps {
  title: string
  /** The full text, which `title` may shorten. */
  explanation: string
  removeLabel: string
  onRemove: () => void
}

function Chip({ title, explanation, removeLabel, onRemove }: ChipProps) {
  const isShortened = explanation !== title
  return (
    <li className={styles.chip}>
      <Tooltip content={explanation} isDescription={isShortened}>
        <span className={styles.title} tabIndex={isShortened ? 0 : undefined}>
          {title}
        </span>
      </Tooltip>
      <IconButton
        size="xs"
        variant={IconButtonVariant.Default_100}
        actionIcon={X}
        tooltipText={removeLabel}
        onClick={event => {
          moveFocusToNeighbor(event)
          onRemove()
        }}
      />
    </li>
  )
}

/** Moves the focus from a chip that is being removed to the next one, or to the control that selects the filters. */
function moveFocusToNeighbor({ currentTarget }: MouseEvent): void {
  const chip = currentTarget.closest('li')
  const neighbor = chip?.nextElementSibling ?? chip?.previousElementSibling
  const next = neighbor?.querySelector('button') ?? chip?.parentElement?.previousElementSibling
  if (next instanceof HTMLElement) next.focus()
}
