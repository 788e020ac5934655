import styles from './share-bar.module.css'

interface ShareBarProps {
  /** From 0 to 100, in words and as the bar. */
  text: string
  percent: number
  tone: 'brand' | 'green'
}

/** A share as a figure, and as a bar beside it. */
export function ShareBar({ text, percent, tone }: ShareBarProps) {
  return (
    <div className={styles.share} data-color-palette={tone}>
      <span>{text}</span>
      <div className={styles.track} aria-hidden>
        <div className={styles.fill} style={{ width: `${percent}%` }} />
      </div>
    </div>
  )
}
