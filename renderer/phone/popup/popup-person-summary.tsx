import { UserRound } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './popup-person-summary.module.css'

interface PopupPersonSummaryProps {
  name: ReactNode
  line: ReactNode
  isLarge?: boolean
}

/** Shows the name and a second line. Both can be any text from the remote party, so long ones are cut off. */
export function PopupPersonSummary({ name, line, isLarge = false }: PopupPersonSummaryProps) {
  return (
    <span className={styles.person} data-large={isLarge || undefined}>
      <span className={styles.avatar}>
        <UserRound size={isLarge ? 24 : 20} aria-hidden />
      </span>
      <span className={styles.texts}>
        <span className={styles.name}>{name}</span>
        {line && <span className={styles.line}>{line}</span>}
      </span>
    </span>
  )
}
