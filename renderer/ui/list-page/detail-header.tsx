import type { ReactNode } from 'react'
import styles from './detail-header.module.css'

interface DetailHeaderProps {
  children: ReactNode
  /** What can be done with the record, at the end of the bar. */
  actions?: ReactNode
}

/** The bar above the details of a record: what it is, and what can be done with it. */
export function DetailHeader({ children, actions }: DetailHeaderProps) {
  return (
    <div className={styles.header}>
      {children}
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  )
}
