import { type ReactNode, useId } from 'react'
import styles from './filters.module.css'

interface FilterFieldLayoutProps {
  label: string
  /** Text beside the label. */
  note?: string | false
  /**
   * A function receives the label's id, for a control that uses it as its name. Other children are wrapped in a group
   * with this label.
   */
  children: ReactNode | ((labelId: string) => ReactNode)
}

export function FilterFieldLayout({ label, note, children }: FilterFieldLayoutProps) {
  const labelId = useId()
  const isNamed = typeof children === 'function'
  return (
    <div className={styles.field} {...(!isNamed && { role: 'group', 'aria-labelledby': labelId })}>
      <p className={styles.label}>
        <span id={labelId}>{label}</span> <em role="status">{note}</em>
      </p>
      <div className={styles.controls}>{isNamed ? children(labelId) : children}</div>
    </div>
  )
}
