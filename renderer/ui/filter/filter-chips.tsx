import { X } from 'lucide-react'
import type { MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '../button/icon-button'
import { Tooltip } from '../button/tooltip'
import styles from './filter-chips.module.css'

interface ChosenFilter {
  key: string
  title: string
  /** Shown in place of a title that is too long. */
  shortTitle?: string
}

interface FilterChipsProps {
  chosen: readonly ChosenFilter[]
  /** More are shown, and taken back, only together … */
  mostChips: number
  /** … under these words. */
  summary: string
  /** Told the keys of those that stay. */
  onChange: (keys: string[]) => void
}

/** What a list is narrowed to, each to be taken back. They stand right after the control that chooses them. */
export function FilterChips({ chosen, mostChips, summary, onChange }: FilterChipsProps) {
  const { t } = useTranslation()
  if (chosen.length === 0) return null
  return (
    <ul className={styles.chips}>
      {chosen.length > mostChips ? (
        <Chip
          title={summary}
          explanation={chosen.map(({ title }) => title).join(', ')}
          removeLabel={t('missedCalls.filters.clearAll')}
          onRemove={() => onChange([])}
        />
      ) : (
        chosen.map(({ key, title, shortTitle = title }) => (
          <Chip
            key={key}
            title={shortTitle}
            explanation={title}
            removeLabel={t('missedCalls.filters.removeFilter', { filter: title })}
            onRemove={() => onChange(chosen.map(filter => filter.key).filter(other => other !== key))}
          />
        ))
      )}
    </ul>
  )
}

interface ChipProps {
  title: string
  /** All of it, where the chip shows a part. */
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
          passFocusOn(event)
          onRemove()
        }}
      />
    </li>
  )
}

/** The button goes with its chip: the keyboard goes on from the next one, or from the filters themselves. */
function passFocusOn({ currentTarget }: MouseEvent): void {
  const chip = currentTarget.closest('li')
  const neighbour = chip?.nextElementSibling ?? chip?.previousElementSibling
  const next = neighbour?.querySelector('button') ?? chip?.parentElement?.previousElementSibling
  if (next instanceof HTMLElement) next.focus()
}
