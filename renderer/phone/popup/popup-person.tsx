import { UserRound } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './popup-person.module.css'

interface PopupPersonProps {
  name: ReactNode
  line: ReactNode
  isLarge?: boolean
}

/** Shows the name and a second line. Both can be any text from the remote party, so long ones are cut off. */
export function PopupPerson({ name, line, isLarge = false }: PopupPersonProps) {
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
