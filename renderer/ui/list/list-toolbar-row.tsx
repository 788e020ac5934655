import type { ReactNode } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './list-toolbar-row.module.css'

interface ListToolbarRowProps {
  /** Separates this row from another one below it. */
  hasBottomBorder?: boolean
  children: ReactNode
}

/** A row of controls above a list, such as its filters and the actions for all of its records. */
export function ListToolbarRow({ hasBottomBorder = false, children }: ListToolbarRowProps) {
  return <div className={classNames(styles.row, hasBottomBorder && styles.bordered)}>{children}</div>
}
