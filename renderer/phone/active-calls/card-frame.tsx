import { type ReactNode, useEffect, useRef } from 'react'
import styles from './card-frame.module.css'

interface CardFrameProps {
  badge: ReactNode
  /** Who is on the line. */
  text: string
  /** Only the badge is left. */
  isCollapsed: boolean
  controls: ReactNode
  /** The user talks on this call: the card stays in sight where the list scrolls. */
  isActive: boolean
  children?: ReactNode
}

export function CardFrame({ badge, text, isCollapsed, controls, isActive, children }: CardFrameProps) {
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
        // biome-ignore lint/a11y/useSemanticElements: a fieldset belongs to a form
        <div role="group" aria-label={text} className={styles.controls}>
          {controls}
        </div>
      )}
      {children}
    </li>
  )
}
