import type { ReactNode } from 'react'
import styles from '../pbx-settings.module.css'

/** Of a folded section: there is something in it that has to be filled in. */
export function RequiredTitle({ children }: { children: ReactNode }) {
  return (
    <span>
      {children}
      <span className={styles.required} aria-hidden>
        *
      </span>
    </span>
  )
}
