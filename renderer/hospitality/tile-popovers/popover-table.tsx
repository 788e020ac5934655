import type { ReactNode } from 'react'
import styles from './popover-table.module.css'

interface PopoverTableProps {
  /** Stands in place of the table, while there is nothing to show. */
  absence: string | undefined
  /** A `th` for each column. */
  headers: ReactNode
  /** The rows. */
  children: ReactNode
}

export function PopoverTable({ absence, headers, children }: PopoverTableProps) {
  if (absence) {
    return (
      <p role="status" className={styles.absence}>
        {absence}
      </p>
    )
  }
  return (
    <table className={styles.table}>
      <thead>
        <tr>{headers}</tr>
      </thead>
      <tbody>{children}</tbody>
    </table>
  )
}
