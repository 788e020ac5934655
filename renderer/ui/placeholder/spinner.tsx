import styles from './spinner.module.css'

export type SpinnerSize = 'sm' | 'md' | 'lg' | 'xl'

/** A spinner that is hidden from screen readers. The component that renders it must say what is loading. */
export function Spinner({ size = 'md' }: { size?: SpinnerSize }) {
  return <span className={`${styles.spinner} ${styles[size]}`} aria-hidden />
}
