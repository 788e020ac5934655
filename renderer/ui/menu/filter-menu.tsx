import { Text, TextVariant } from '../text/text'
import styles from './filter-menu.module.css'

interface FilterMenuProps<Value> {
  options: readonly { value: Value; label: string }[]
  selectedFilter: Value
  /** Called for each click, even on the selected filter. */
  onChange: (value: Value) => void
  ariaLabel: string
}

/** A row of buttons that filter a list. The button of the selected filter is shown as pressed. */
export function FilterMenu<Value extends string | number>({
  options,
  selectedFilter,
  onChange,
  ariaLabel,
}: FilterMenuProps<Value>) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of buttons, not of fields
    <div role="group" aria-label={ariaLabel} className={styles.menu}>
      {options.map(({ value, label }) => (
        <button
          key={value}
          type="button"
          className={styles.option}
          aria-pressed={value === selectedFilter}
          onClick={() => onChange(value)}
        >
          <Text as="span" fontStyle={TextVariant.bSmall} text={label} />
        </button>
      ))}
    </div>
  )
}
