import type { ReactNode } from 'react'
import styles from './profile-settings.module.css'

interface ProfileBlockProps {
  /** Links lead to it: `/settings/profile#language`. */
  id: string
  title: ReactNode
  titleId?: string
  children: ReactNode
}

/** One thing to see or to set, among others on the card. */
export function ProfileBlock({ id, title, titleId, children }: ProfileBlockProps) {
  return (
    <div id={id} className={styles.block}>
      <h3 id={titleId} className={styles.title}>
        {title}
      </h3>
      {children}
    </div>
  )
}
