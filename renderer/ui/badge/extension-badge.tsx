import { HighlightedText } from '../text/highlighted-text'
import { classNames } from '../theme/class-names'
import styles from './extension-badge.module.css'

export const ExtensionBadgeVariant = {
  Blue: 'Blue',
  Gray: 'VantriGray',
  LightGray: 'LightGray',
  White: 'White',
} as const
export type ExtensionBadgeVariant = (typeof ExtensionBadgeVariant)[keyof typeof ExtensionBadgeVariant]

interface ExtensionBadgeProps {
  extension: string | number
  /** Marked inside the number. */
  searchTerm?: string
  /** Without a size the badge follows the window's width. */
  size?: 'sm' | 'md' | 'lg' | 'xl'
  variant?: ExtensionBadgeVariant
}

export function ExtensionBadge({
  extension,
  searchTerm = '',
  size,
  variant = ExtensionBadgeVariant.Blue,
}: ExtensionBadgeProps) {
  return (
    <span className={classNames(styles.badge, size && styles[size], styles[variant])}>
      <HighlightedText query={searchTerm}>{String(extension)}</HighlightedText>
    </span>
  )
}
