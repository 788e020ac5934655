/*
 * Draws a small label from a count or a text, with the variant and the size each looked up as a
 * class in the style sheet.
 */
import type { ComponentProps } from 'react'
import { classNames } from '../theme/class-names'
import styles from './count-badge.module.css'

export const CountBadgeVariant = {
  Notification: 'notification',
  Info: 'info',
  FilterHover: 'filterHover',
  Popup: 'popup',
  New: 'new',
  Beta: 'beta',
} as const
export type CountBadgeVariant = (typeof CountBadgeVariant)[keyof typeof CountBadgeVariant]

interface CountBadgeProps extends Omit<ComponentProps<'span'>, 'children'> {
  count?: number | string
  variant?: CountBadgeVariant
  /** `dot` hides the count. */
  size?: 'md' | 'sm' | 'xs' | 'dot'
}

export function CountBadge({
  count,
  variant = CountBadgeVariant.Notification,
  size = 'md',
  className,
  ...attributes
}: CountBadgeProps) {
  // React prints a count of 0 as text but skips false, which is what the dot size yields.
  return (
    <span {...attributes} className={classNames(styles.badge, styles[variant], styles[size], className)}>
      {size !== 'dot' && count}
    </span>
  )
}
