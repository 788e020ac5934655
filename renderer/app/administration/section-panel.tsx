import { type ReactNode, useEffect, useRef } from 'react'
import { useLocation } from 'react-router'
import styles from './admin-overlay.module.css'

/** A page that goes takes the focus along: the next one has it at the link that leads back there, else as a whole. */
export function SectionPanel({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const panel = useRef<HTMLDivElement>(null)
  const former = useRef(pathname)
  useEffect(() => {
    // Lists draw their rows once they know how high they are.
    const frame = requestAnimationFrame(() => {
      const links = [...(panel.current?.querySelectorAll('a') ?? [])]
      const wayBack = links.find(link => link.pathname === former.current)
      former.current = pathname
      if (document.activeElement === document.body) (wayBack ?? panel.current)?.focus()
    })
    return () => cancelAnimationFrame(frame)
  }, [pathname])
  return (
    <div ref={panel} tabIndex={-1} className={styles.section}>
      {children}
    </div>
  )
}
