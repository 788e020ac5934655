import type { LucideIcon } from 'lucide-react'
import { CenteredMessage } from '@/ui/text/centered-message'
import styles from './no-selection.module.css'

interface NoSelectionProps {
  /** The icon that the section has in the navigation. */
  icon: LucideIcon
  message: string
}

/** Replaces the details while no record is selected. It is hidden beside a list without rows. */
export function NoSelection(message: NoSelectionProps) {
  return (
    <div className={styles.details}>
      <CenteredMessage {...message} />
    </div>
  )
}
