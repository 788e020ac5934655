import type { ReactNode, Ref } from 'react'
import styles from './table-frame.module.css'

interface TableFrameProps {
  ref?: Ref<HTMLElement>
  /** What searches and filters the table. */
  toolbar: ReactNode
  /** What can be done with all that is found, at the other end of the toolbar. */
  actions?: ReactNode
  /** The rows are still those of the question before. */
  isLate?: boolean
  children: ReactNode
}

/** A page that is a table: its toolbar, and below it the rows or why there are none. */
export function TableFrame({ ref, toolbar, actions, isLate = false, children }: TableFrameProps) {
  return (
    <section ref={ref} className={styles.frame}>
      <div className={styles.toolbar}>
        {toolbar}
        <div className={styles.end}>{actions}</div>
      </div>
      <div className={styles.rows} aria-busy={isLate || undefined}>
        {children}
      </div>
    </section>
  )
}
