import styles from './calling-spinner.module.css'

const X_POSITIONS = [14, 38, 62, 86]

/**
 * An animation for a call that is being connected. It is hidden from screen readers, so the parent must show a text.
 */
export function CallingSpinner({ size = 200 }: { size?: number }) {
  return (
    <svg className={styles.spinner} viewBox="0 0 100 100" width={size} height={size} aria-hidden>
      {X_POSITIONS.map(x => (
        <circle key={x} cx={x} cy={50} r={8} />
      ))}
    </svg>
  )
}
