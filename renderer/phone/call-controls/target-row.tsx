import type { ReactNode } from 'react'
import styles from './target-row.module.css'

interface TargetRowProps {
  /** Icon or status in front of the name. */
  mark: ReactNode
  name: string
  children?: ReactNode
}

/** A colleague or parking lot that can take the call, with its button. */
export function TransferTargetRow({ mark, name, children }: TargetRowProps) {
  return (
    <div className={styles.row}>
      {mark}
      <span className={styles.name}>{name}</span>
      {children}
    </div>
  )
}

interface ReferCallTextButtonProps {
  text: string
  ariaLabel: string
  onClick: () => void
}

/** A text button. On a wide page with a mouse, it is only visible while its row is hovered or focused. */
export function ReferCallTextButton({ text, ariaLabel, onClick }: ReferCallTextButtonProps) {
  return (
    <button type="button" className={styles.refer} aria-label={ariaLabel} onClick={onClick}>
      {text}
    </button>
  )
}
