import type { ComponentProps } from 'react'
import styles from './growing-textarea.module.css'

interface GrowingTextareaProps extends ComponentProps<'textarea'> {
  value: string
  minRows?: number
  maxRows?: number
}

/** A text area that grows with its text up to `maxRows`, and scrolls beyond that. */
export function GrowingTextarea({ minRows = 1, maxRows = 5, ...attributes }: GrowingTextareaProps) {
  return (
    <div
      className={styles.frame}
      data-text={attributes.value}
      style={{ '--min-rows': minRows, '--max-rows': maxRows }}
    >
      <textarea {...attributes} rows={minRows} className={styles.text} />
    </div>
  )
}
