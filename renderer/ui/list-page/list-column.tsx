import type { ReactNode } from 'react'
import styles from './list-column.module.css'

interface ListColumnProps {
  /** What searches and filters the list. */
  toolbar: ReactNode
  children: ReactNode
}

/** What stands in the list's panel: its toolbar, and below it the rows or why there are none. */
export function ListColumn({ toolbar, children }: ListColumnProps) {
  return (
    <div className={styles.column}>
      <div className={styles.toolbar}>{toolbar}</div>
      <div className={styles.rows}>{children}</div>
    </div>
  )
}
