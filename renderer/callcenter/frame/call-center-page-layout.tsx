import type { ReactNode } from 'react'
import styles from './call-center-page-layout.module.css'

interface CallCenterPageLayoutProps {
  title: string
  subtitle?: string
  /** Selectors and filters in the header. */
  controls?: ReactNode
  /** Error message above the content. */
  notice?: ReactNode
  children: ReactNode
}

/** The layout of a call center screen: a header with title and controls above the content. */
export function CallCenterPageLayout({
  title,
  subtitle,
  controls,
  notice,
  children,
}: CallCenterPageLayoutProps) {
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
