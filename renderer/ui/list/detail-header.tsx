import type { ReactNode } from 'react'
import styles from './detail-header.module.css'

interface DetailHeaderProps {
  children: ReactNode
  /** Buttons for the record, at the end of the bar. */
  actions?: ReactNode
}

/** The bar above the details of a record, with its title and its buttons. */
export function DetailHeader({ children, actions }: DetailHeaderProps) {
  return (
    <div className={styles.header}>
      {children}
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  )
}
