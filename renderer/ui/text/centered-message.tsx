import styles from './centered-message.module.css'

/** Stands where the details would be while nothing is chosen. */
export function CenteredMessage({ message }: { message: string }) {
  return (
    <div className={styles.box}>
      <p className={styles.message}>{message}</p>
    </div>
  )
}
