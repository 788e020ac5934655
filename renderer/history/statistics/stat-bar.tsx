import type { CSSProperties } from 'react'
import styles from './stat-bar.module.css'

interface StatBarProps {
  /** The filled part, from 0 to 1. */
  share: number
  /** Highlights an unusual figure. */
  isRed?: boolean
  /** The number of equal parts into which lines divide the bar. */
  cells?: number
}

/** Shows a figure as a bar. It is hidden from screen readers, which read the text below. */
export function StatBar({ share, isRed = false, cells = 1 }: StatBarProps) {
  return (
    <div className={styles.bar} style={{ '--cells': cells } as CSSProperties} aria-hidden>
      {share > 0 && (
        <div className={styles.fill} style={{ width: `${share * 100}%` }} data-red={isRed || undefined} />
      )}
      {cells > 1 && <div className={styles.dividers} />}
    </div>
  )
}
