import type { ComponentProps } from 'react'
import { classNames } from '../theme/class-names'
import { getAutoColorBadgeColors } from './auto-color'
import styles from './auto-color-badge.module.css'

interface AutoColorBadgeProps extends Omit<ComponentProps<'span'>, 'children'> {
  label: string
  /** Determines the color instead of `label`, for example where the label is translated. */
  colorKey?: string
}

export function AutoColorBadge({ label, colorKey, className, style, ...attributes }: AutoColorBadgeProps) {
  return (
    <span
      {...attributes}
      className={classNames(styles.badge, className)}
      style={{ ...getModeColors(colorKey || label), ...style }}
    >
      {label}
    </span>
  )
}

/** Returns the colors of the light and the dark mode. The style sheet picks the one of the current mode. */
function getModeColors(text: string) {
  if (!text.trim()) return undefined
  const light = getAutoColorBadgeColors(text, 'light')
  const dark = getAutoColorBadgeColors(text, 'dark')
  return {
    '--light-fill': light.background,
    '--dark-fill': dark.background,
  }
}
