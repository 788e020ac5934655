import type { ComponentProps } from 'react'
import styles from './growing-textarea.module.css'

interface GrowingTextareaProps extends ComponentProps<'textarea'> {
  value: string
  leastRows?: number
  mostRows?: number
}

/** As high as its text, from the least number of rows to the most; then it scrolls. */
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
