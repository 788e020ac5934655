import type { LucideIcon } from 'lucide-react'
import styles from './centered-message.module.css'

interface CenteredMessageProps {
  icon?: LucideIcon
  message: string
}

/** Replaces content that doesn't exist or isn't selected. */
export function CenteredMessage({ icon: Icon, message }: CenteredMessageProps) {
  return (
    <div className={styles.box}>
      {Icon && <Icon className={styles.icon} aria-hidden />}
      <p className={styles.message}>{message}</p>
    </div>
  )
}
