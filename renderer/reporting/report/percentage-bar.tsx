import styles from './percentage-bar.module.css'

interface PercentageBarProps {
  text: string
  /** From 0 to 100. */
  percent: number
  tone: 'brand' | 'green'
}

/** Shows a percentage as text with a bar beside it. */
export function PercentageBar({ text, percent, tone }: PercentageBarProps) {
  return (
    <div className={styles.share} data-color-palette={tone}>
      <span>{text}</span>
      <div className={styles.track} aria-hidden>
        <div className={styles.fill} style={{ width: `${percent}%` }} />
      </div>
    </div>
  )
}
