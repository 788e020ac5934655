import type { ReactNode } from 'react'
import styles from './chart.module.css'

/** What a bar stands for, beside the pointer or where the arrow keys have led. */
export function Bubble({ children }: { children: ReactNode }) {
  return (
    <div role="status" className={styles.bubble}>
      {children}
    </div>
  )
}
