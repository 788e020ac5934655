import type { ComponentProps } from 'react'
import styles from './growing-textarea.module.css'

interface GrowingTextareaProps extends ComponentProps<'textarea'> {
  value: string
  leastRows?: number
  mostRows?: number
}

/** A text area that grows with its text up to `mostRows`, and scrolls beyond that. */
export function GrowingTextarea({ leastRows = 1, mostRows = 5, ...attributes }: GrowingTextareaProps) {
  return (
    <div
      className={styles.frame}
      data-text={attributes.value}
      style={{ '--least-rows': leastRows, '--most-rows': mostRows }}
    >
      <textarea {...attributes} rows={leastRows} className={styles.text} />
    </div>
  )
}
