import type { CSSProperties } from 'react'
import styles from './stat-bar.module.css'

interface StatBarProps {
  /** How much of it is filled, from 0 to 1. */
  share: number
  /** The figure is out of the ordinary. */
  isRed?: boolean
  /** Lines cut the bar into so many equal parts. */
  cells?: number
}

/** A figure as a bar; the words stand below it. */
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
