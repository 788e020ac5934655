import { type ReactNode, useEffect, useRef } from 'react'
import styles from './call-card-frame.module.css'

interface CardFrameProps {
  badge: ReactNode
  /** Name or number of the remote party. */
  text: string
  /** Whether only the badge is shown. */
  isCollapsed: boolean
  controls: ReactNode
  /** Whether the user is on this call. Its card is scrolled into view. */
  isActive: boolean
  children?: ReactNode
}

export function CallCardFrame({ badge, text, isCollapsed, controls, isActive, children }: CardFrameProps) {
  const card = useRef<HTMLLIElement>(null)
  useEffect(() => {
    if (isActive) card.current?.scrollIntoView?.({ block: 'nearest' })
  }, [isActive])
  return (
    <li ref={card} className={styles.card} data-collapsed={isCollapsed || undefined}>
      {badge}
      {!isCollapsed && (
        <p className={styles.text} title={text}>
          {text}
        </p>
      )}
      {!isCollapsed && controls && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset is meant for forms
        <div role="group" aria-label={text} className={styles.controls}>
          {controls}
        </div>
      )}
      {children}
    </li>
  )
}
