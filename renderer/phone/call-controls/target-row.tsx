import type { ReactNode } from 'react'
import styles from './target-row.module.css'

interface TargetRowProps {
  /** In front of the name: what it is, or whether it is free. */
  mark: ReactNode
  name: string
  children?: ReactNode
}

/** Somewhere to leave a call, with the button for it. */
export function TargetRow({ mark, name, children }: TargetRowProps) {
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

/** Out of sight until its row is pointed at or has the focus. */
export function ReferCallTextButton({ text, ariaLabel, onClick }: ReferCallTextButtonProps) {
  return (
    <button type="button" className={styles.refer} aria-label={ariaLabel} onClick={onClick}>
      {text}
    </button>
  )
}
