import type { ReactNode } from 'react'
import styles from './skip-link.module.css'

interface SkipLinkProps {
  targetId: string
  children: ReactNode
}

/** Lets keyboard users skip the navigation. The link is visible only while it has the focus. */
export function SkipLink({ targetId, children }: SkipLinkProps) {
  return (
    <a
      className={styles.link}
      href={`#${targetId}`}
      onClick={event => {
        event.preventDefault()
        document.getElementById(targetId)?.focus()
      }}
    >
      {children}
    </a>
  )
}
