import type { ReactNode } from 'react'
import styles from './detail-title.module.css'

interface DetailTitleProps {
  title: ReactNode
  /** The line below it: when, from whom, in which box. */
  children?: ReactNode
}

/** Says in a `DetailHeader` what the record is. */
export function DetailTitle({ title, children }: DetailTitleProps) {
  return (
    <div className={styles.title}>
      <h2>{title}</h2>
      {children && <p>{children}</p>}
    </div>
  )
}
