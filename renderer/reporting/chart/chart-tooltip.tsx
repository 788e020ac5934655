import type { ReactNode } from 'react'
import styles from './chart.module.css'

/** The tooltip of a bar, shown at the pointer or at the bar that the arrow keys selected. */
export function ChartTooltip({ children }: { children: ReactNode }) {
  return (
    <div role="status" className={styles.bubble}>
      {children}
    </div>
  )
}
