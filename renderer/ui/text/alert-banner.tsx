/*
 * Shows a message in a coloured banner, after an icon if there is one. Further `div` attributes
 * reach the outer element, while `className` adds to the banner's own classes.
 */
import type { HTMLAttributes, ReactNode } from 'react'
import { classNames } from '../theme/class-names'
import styles from './alert-banner.module.css'
import { Text, TextVariant } from './text'

interface AlertBannerProps extends HTMLAttributes<HTMLDivElement> {
  icon?: ReactNode
  /**
   * Also the key of the class in the CSS module.
   */
  type?: 'warning' | 'success' | 'primary' | 'neutral'
}

export function AlertBanner({
  icon,
  type = 'warning',
  className,
  children,
  ...attributes
}: AlertBannerProps) {
  return (
    <div className={classNames(styles.banner, styles[type], className)} {...attributes}>
      {icon && <span className={styles.icon}>{icon}</span>}
      <Text fontStyle={TextVariant.bSmall}>{children}</Text>
    </div>
  )
}
