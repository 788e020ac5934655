import styles from './spinner.module.css'

export type SpinnerSize = 'sm' | 'md' | 'lg' | 'xl'

/** Turns while something loads. Whoever shows it says in words what is loading. */
export function Spinner({ size = 'md' }: { size?: SpinnerSize }) {
  return <span className={`${styles.spinner} ${styles[size]}`} aria-hidden />
}
