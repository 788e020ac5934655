import { Dropdown } from '@/ui/select/dropdown'
import styles from './settings-select.module.css'

interface SettingsSelectProps {
  label: string
  /** Accessible name, more detailed than `label`. */
  name: string
  values: readonly number[]
  value: number
  describe: (value: number) => string
  onChange: (value: number) => void
}

export function DashboardSettingSelect({
  label,
  name,
  values,
  value,
  describe,
  onChange,
}: SettingsSelectProps) {
  return (
    <div className={styles.select}>
      <span aria-hidden>{label}</span>
      <Dropdown
        aria-label={name}
        items={values.map(entry => ({ value: entry, content: describe(entry) }))}
        selectedValue={value}
        onSelect={onChange}
        searchable={false}
      />
    </div>
  )
}
