import { type ReactNode, useEffect, useRef } from 'react'
import styles from './call-card-frame.module.css'

interface CardFrameProps {
  badge: ReactNode
  /** Name and number of the remote party. */
  lines: readonly string[]
  /** Whether only the badge is shown. */
  isCollapsed: boolean
  controls: ReactNode
  /** Whether the user is on this call. Its card is scrolled into view. */
  isActive: boolean
  children?: ReactNode
}

export function CallCardFrame({ badge, lines, isCollapsed, controls, isActive, children }: CardFrameProps) {
  const card = useRef<HTMLLIElement>(null)
  useEffect(() => {
    if (isActive) card.current?.scrollIntoView?.({ block: 'nearest' })
  }, [isActive])
  return (
    <li
      ref={card}
      // When another call ends, its card passes the focus to this one. The first button would end this call too.
      tabIndex={-1}
      className={styles.card}
      data-collapsed={isCollapsed || undefined}
    >
      {badge}
      {!isCollapsed && (
        <div className={styles.party}>
          {lines.map(line => (
            <p key={line}>{line}</p>
          ))}
        </div>
      )}
      {!isCollapsed && controls && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset is meant for forms
        <div role="group" aria-label={lines.join(', ')} className={styles.controls}>
          {controls}
        </div>
      )}
      {children}
    </li>
  )
}
