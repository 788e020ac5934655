import type { ReactNode } from 'react'
import { classNames } from '../theme/class-names'
import styles from './list-toolbar-row.module.css'

interface ListToolbarRowProps {
  /** Another row follows, which it is to be told apart from. */
  hasBottomBorder?: boolean
  children: ReactNode
}

/** What stands side by side above a list: its filters, and what can be done with all of it. */
export function ListToolbarRow({ hasBottomBorder = false, children }: ListToolbarRowProps) {
  return <div className={classNames(styles.row, hasBottomBorder && styles.bordered)}>{children}</div>
}
