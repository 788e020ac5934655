import type { ReactNode } from 'react'
import styles from './popover-table.module.css'

interface PopoverTableProps {
  /** Text that replaces the table if there are no rows. */
  absence: string | undefined
  /** The `th` elements of the columns. */
  headers: ReactNode
  children: ReactNode
}

export function RoomPopoverTable({ absence, headers, children }: PopoverTableProps) {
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
