import type { ReactNode } from 'react'
import styles from './skip-link.module.css'

interface SkipLinkProps {
  targetId: string
  children: ReactNode
}

/** Leads keyboard users past the navigation. Nobody else sees it. */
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
