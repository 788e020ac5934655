import { type ReactNode, useEffect, useRef } from 'react'
import { useLocation } from 'react-router'
import styles from './admin-overlay.module.css'

/**
 * Contains the open section. When a page of the section closes and the focus is lost with it, focuses the link that
 * leads back to the closed page, or the panel.
 */
export function AdminSectionLayout({ children }: { children: ReactNode }) {
  const { pathname } = useLocation()
  const panel = useRef<HTMLDivElement>(null)
  const previousPathname = useRef(pathname)
  useEffect(() => {
    // Waits for a frame, because lists render their rows, which may contain the link, after measuring their height.
    const frame = requestAnimationFrame(() => {
      const links = [...(panel.current?.querySelectorAll('a') ?? [])]
      const returnLink = links.find(link => link.pathname === previousPathname.current)
      previousPathname.current = pathname
      if (document.activeElement === document.body) (returnLink ?? panel.current)?.focus()
    })
    return () => cancelAnimationFrame(frame)
  }, [pathname])
  return (
    <div ref={panel} tabIndex={-1} className={styles.section}>
      {children}
    </div>
  )
}
