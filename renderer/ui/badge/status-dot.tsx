import type { ReactNode } from 'react'
import styles from './status-dot.module.css'

export const StatusDotColor = {
  Blue: 'blue',
  Green: 'green',
  Red: 'red',
  Orange: 'orange',
  Gray: 'gray',
} as const
export type StatusDotColor = (typeof StatusDotColor)[keyof typeof StatusDotColor]

interface StatusDotProps {
  variant: StatusDotColor
  /** Rendered after the dot, without an element around both. The parent component lays them out. */
  label?: ReactNode
}

/** A colored dot for a status, for example whether an agent is available. */
export function StatusDot({ variant, label }: StatusDotProps) {
  return (
    <>
      <span className={styles.dot} data-color={variant} />
      {label}
    </>
  )
}
