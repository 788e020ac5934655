/*
 * Shows a labeled dropdown for one numeric setting. The visible label is hidden from screen
 * readers, which get the more detailed `name` instead.
 */
import { Dropdown } from '@/ui/select/dropdown'
import styles from './settings-select.module.css'

interface DashboardSettingSelectProps {
  label: string
  /** Accessible name, more detailed than `label`. */
  name: string
  values: readonly number[]
  value: number
  /**
   * Affects only the shown text; `onChange` gets the number from `values`, so callers convert
   * units themselves.
   */
  formatValue: (value: number) => string
  onChange: (value: number) => void
}

export function DashboardSettingSelect({
  label,
  name,
  values,
  value,
  formatValue,
  onChange,
}: DashboardSettingSelectProps) {
  return (
    <div className={styles.select}>
      <span aria-hidden>{label}</span>
      <Dropdown
        aria-label={name}
        items={values.map(option => ({ value: option, content: formatValue(option) }))}
        selectedValue={value}
        onSelect={onChange}
        searchable={false}
      />
    </div>
  )
}
