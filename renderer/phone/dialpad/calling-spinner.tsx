import styles from './calling-spinner.module.css'

const PLACES = [14, 38, 62, 86]

/** Somebody is being called. Whoever shows it says so in words. */
export function CallingSpinner({ size = 200 }: { size?: number }) {
  return (
    <svg className={styles.spinner} viewBox="0 0 100 100" width={size} height={size} aria-hidden>
      {PLACES.map(x => (
        <circle key={x} cx={x} cy={50} r={8} />
      ))}
    </svg>
  )
}
