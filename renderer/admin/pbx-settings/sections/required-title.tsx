import type { ReactNode } from 'react'
import styles from '../pbx-settings.module.css'

/** The title of a collapsible section with required fields. */
export function RequiredSectionTitle({ children }: { children: ReactNode }) {
  return (
    <span>
      {children}
      <span className={styles.required} aria-hidden>
        *
      </span>
    </span>
  )
}
