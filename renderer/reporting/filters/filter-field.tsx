import { type ReactNode, useId } from 'react'
import styles from './filters.module.css'

interface FilterFieldProps {
  label: string
  /** Beside the label. */
  note?: string | false
  /** Whoever names itself takes the label's id; everything else stands in a group of that name. */
  children: ReactNode | ((labelId: string) => ReactNode)
}

export function FilterField({ label, note, children }: FilterFieldProps) {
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
