import type { ComponentProps } from 'react'
import { classNames } from '../theme/class-names'
import { getAutoColorBadgeColors } from './auto-color'
import styles from './auto-color-badge.module.css'

interface AutoColorBadgeProps extends Omit<ComponentProps<'span'>, 'children'> {
  label: string
  /** The text that decides on the colour, where labels of one thing differ. */
  colorKey?: string
}

export function AutoColorBadge({ label, colorKey, className, style, ...attributes }: AutoColorBadgeProps) {
  return (
    <span
      {...attributes}
      className={classNames(styles.badge, className)}
      style={{ ...chooseColors(colorKey || label), ...style }}
    >
      {label}
    </span>
  )
}

/** Both modes' colours; the style sheet takes those of the mode in force. */
function chooseColors(text: string) {
  if (!text.trim()) return undefined
  const light = getAutoColorBadgeColors(text, 'light')
  const dark = getAutoColorBadgeColors(text, 'dark')
  return {
    '--light-fill': light.background,
    '--dark-fill': dark.background,
  }
}
