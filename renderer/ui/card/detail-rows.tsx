import type { ReactNode } from 'react'
import styles from './detail-rows.module.css'

/** What is known of a record, each thing as a `DetailRow`. */
export function DetailRows({ children }: { children: ReactNode }) {
  return <dl className={styles.rows}>{children}</dl>
}

/** A value that is not there is a dash; 0 is one. */
export function DetailRow({ label, children }: { label: ReactNode; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <dt>{label}</dt>
      <dd>{children || children === 0 ? children : '—'}</dd>
    </div>
  )
}
