/*
 * Draws one filter item as a toggle button with an optional icon, and leaves changing the
 * selection to `onClick`.
 */
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import type { FilterItem } from '../filter-sections'
import styles from './filter-section-panel.module.css'

interface FilterChipProps {
  item: FilterItem
  isDisabled: boolean
  onClick: () => void
}

export function FilterChip({
  item: { title, icon: Icon, isSelected },
  isDisabled,
  onClick,
}: FilterChipProps) {
  // A disabled item may still have `isSelected` set, but isn't announced as pressed, since it
  // doesn't count as selected.
  return (
    <button
      type="button"
      className={styles.chip}
      aria-pressed={isSelected && !isDisabled}
      onClick={onClick}
      {...(isDisabled && DISABLED_BUTTON_ATTRIBUTES)}
    >
      {Icon && <Icon width={16} height={16} aria-hidden />}
      <span className={styles.chipTitle}>{title}</span>
    </button>
  )
}
