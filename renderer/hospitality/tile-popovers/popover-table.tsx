import type { ReactNode } from 'react'
import styles from './popover-table.module.css'

interface PopoverTableProps {
  /** Text that replaces the table if there are no rows. */
  emptyText: string | undefined
  /** The `th` elements of the columns. */
  headers: ReactNode
  children: ReactNode
}

export function RoomPopoverTable({ emptyText, headers, children }: PopoverTableProps) {
  if (emptyText) {
    return (
      <p role="status" className={styles.empty}>
        {emptyText}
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
