import type { ReactNode } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './whole-window.module.css'

interface WholeWindowProps {
  /** Waits a moment before it shows: what is over at once leaves no trace. */
  isLate?: boolean
  children: ReactNode
}

/** Takes the place of every screen, with its content in the middle. */
export function WholeWindow({ isLate = false, children }: WholeWindowProps) {
  return <main className={classNames(styles.window, isLate && styles.late)}>{children}</main>
}
