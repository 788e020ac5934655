/*
 * Lays out one block of the profile page: a heading followed by the content, with the id on the
 * outer element.
 */
import type { ReactNode } from 'react'
import styles from './profile-settings.module.css'

interface ProfileBlockLayoutProps {
  /** Links contain this id, as in `/settings/profile#language`. */
  id: string
  title: ReactNode
  /**
   * Needed if a control in the block takes its label from the heading, as the color mode dropdown
   * does.
   */
  titleId?: string
  children: ReactNode
}

export function ProfileBlockLayout({ id, title, titleId, children }: ProfileBlockLayoutProps) {
  return (
    <div id={id} className={styles.block}>
      <h3 id={titleId} className={styles.title}>
        {title}
      </h3>
      {children}
    </div>
  )
}
