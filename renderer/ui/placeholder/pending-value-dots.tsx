import styles from './pending-value-dots.module.css'

/** Replaces a value that isn't final yet, such as the duration of an active call. Screen readers read the label. */
export function PendingValueDots({ label }: { label: string }) {
  return (
    <span className={styles.dots}>
      <span className="visually-hidden">{label}</span>
      <i aria-hidden />
      <i aria-hidden />
      <i aria-hidden />
    </span>
  )
}
