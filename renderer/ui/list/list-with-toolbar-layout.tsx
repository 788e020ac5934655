import type { ReactNode } from 'react'
import styles from './list-with-toolbar-layout.module.css'

interface ListWithToolbarLayoutProps {
  /** The search field and the filters of the list. */
  toolbar: ReactNode
  children: ReactNode
}

/** The content of the list panel: a toolbar, and below it the rows or the reason why there are none. */
export function ListWithToolbarLayout({ toolbar, children }: ListWithToolbarLayoutProps) {
  return (
    <div className={styles.column}>
      <div className={styles.toolbar}>{toolbar}</div>
      <div className={styles.rows}>{children}</div>
    </div>
  )
}
