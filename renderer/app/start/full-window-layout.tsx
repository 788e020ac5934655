import type { ReactNode } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './full-window-layout.module.css'

interface FullWindowLayoutProps {
  /** Appears after a short delay, so that it doesn't flash during quick changes. */
  isDelayed?: boolean
  children: ReactNode
}

/** Replaces all pages, and centers its content. */
export function FullWindowLayout({ isDelayed = false, children }: FullWindowLayoutProps) {
  return <main className={classNames(styles.window, isDelayed && styles.delayed)}>{children}</main>
}
