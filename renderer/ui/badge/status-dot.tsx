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
  /** Follows the dot; its place is the caller's row. */
  label?: ReactNode
}

/** Whether somebody or something is free, at a glance. */
export function StatusDot({ variant, label }: StatusDotProps) {
  return (
    <>
      <span className={styles.dot} data-color={variant} />
      {label}
    </>
  )
}
