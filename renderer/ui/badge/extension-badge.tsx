/*
 * Shows an extension and leaves it to HighlightedText to mark the search term, with classes from
 * the style sheet for variant and size.
 */
import { HighlightedText } from '../text/highlighted-text'
import { classNames } from '../theme/class-names'
import styles from './extension-badge.module.css'

/**
 * The values, not the keys, are the class names looked up in the style sheet, so Gray needs a
 * class named VantriGray.
 */
export const ExtensionBadgeVariant = {
  Blue: 'Blue',
  Gray: 'VantriGray',
  LightGray: 'LightGray',
  White: 'White',
} as const
export type ExtensionBadgeVariant = (typeof ExtensionBadgeVariant)[keyof typeof ExtensionBadgeVariant]

interface ExtensionBadgeProps {
  extension: string | number
  /** Highlighted where it occurs in the number. */
  searchTerm?: string
  /** Depends on the width of the window unless set. */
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
