import type { ReactNode } from 'react'
import styles from './live-page.module.css'

interface LivePageProps {
  title: string
  subtitle?: string
  /** What chooses or narrows the page. */
  controls?: ReactNode
  /** What is wrong with the rest. */
  notice?: ReactNode
  children: ReactNode
}

/** A bar with the name of the screen, and below it the rest. */
export function LivePage({ title, subtitle, controls, notice, children }: LivePageProps) {
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        <div>
          <h2>{title}</h2>
          {subtitle && <p>{subtitle}</p>}
        </div>
        <div className={styles.controls}>{controls}</div>
      </header>
      {notice}
      <div className={styles.body}>{children}</div>
    </div>
  )
}
