import { classNames } from '@/ui/theme/class-names'
import styles from './key-cap.module.css'

interface KeyCapProps {
  /** Green for keys that are in use, orange for keys that would replace them. */
  tone?: 'active' | 'change' | undefined
  children: string
}

export function KeyCap({ tone, children }: KeyCapProps) {
  return <kbd className={classNames(styles.cap, tone && styles[tone])}>{children}</kbd>
}
