import type { ReactNode } from 'react'
import styles from './detail-rows.module.css'

/** A list of labels and values of a record. Its children are `DetailRow`s. */
export function DetailRows({ children }: { children: ReactNode }) {
  return <dl>{children}</dl>
}

/** Shows a dash in place of an empty value. The number 0 is not empty. */
export function DetailRow({ label, children }: { label: ReactNode; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <dt>{label}</dt>
      <dd>{children || children === 0 ? children : '—'}</dd>
    </div>
  )
}
