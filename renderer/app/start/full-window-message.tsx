import type { ReactNode } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './full-window-message.module.css'

interface WholeWindowProps {
  /** Appears after a short delay, so that it doesn't flash during quick changes. */
  isLate?: boolean
  children: ReactNode
}

/** Replaces all pages, and centers its content. */
export function FullWindowMessage({ isLate = false, children }: WholeWindowProps) {
  return <main className={classNames(styles.window, isLate && styles.late)}>{children}</main>
}
