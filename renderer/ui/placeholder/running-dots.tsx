import styles from './running-dots.module.css'

/** Stand where a figure will be once what it counts is over. Read aloud by their label alone. */
export function RunningDots({ label }: { label: string }) {
  return (
    <span className={styles.dots}>
      <span className="visually-hidden">{label}</span>
      <i aria-hidden />
      <i aria-hidden />
      <i aria-hidden />
    </span>
  )
}
