// The common layout of errors and empty states: centered in a panel, or as a box between other content.
import { CircleAlert, Info } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './placeholder.module.css'

/** The layout of an error, empty or loading state: centered in a panel, or as a box between other content. */
export type PlaceholderPlacement = 'centered' | 'alert'

interface PlaceholderProps {
  layout: PlaceholderPlacement | undefined
  tone: 'error' | 'info'
  icon?: ReactNode
  title?: ReactNode
  description?: ReactNode
  action?: ReactNode
}

export function Placeholder({
  layout = 'centered',
  tone,
  icon,
  title,
  description,
  action,
}: PlaceholderProps) {
  const texts = (title || description) && (
    <div className={styles.texts}>
      {title && <p className={styles.title}>{title}</p>}
      {description && <p className={styles.description}>{description}</p>}
    </div>
  )
  const role = tone === 'error' ? 'alert' : 'status'
  if (layout === 'centered') {
    return (
      <div className={styles.centered} data-tone={tone} role={role}>
        {icon && <span className={styles.icon}>{icon}</span>}
        {texts}
        {action}
      </div>
    )
  }
  const StatusIcon = tone === 'error' ? CircleAlert : Info
  return (
    <div className={styles.alert} data-tone={tone} role={role}>
      <span className={styles.mark}>{icon ?? <StatusIcon size={20} aria-hidden />}</span>
      <div className={styles.body}>
        {texts}
        {action}
      </div>
    </div>
  )
}
