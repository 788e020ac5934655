import type { ComponentProps } from 'react'
import { classNames } from '@/ui/theme/class-names'
import type { AccentColorName } from '@/ui/theme/themes'
import styles from './switch.module.css'

interface SwitchProps extends Omit<ComponentProps<'input'>, 'type' | 'size' | 'onChange'> {
  onCheckedChange?: (isChecked: boolean) => void
  colorPalette?: AccentColorName
  size?: 'xs' | 'sm' | 'md' | 'lg'
}

/** A native checkbox that looks like a switch. Its children are the label. Other props are passed to the checkbox. */
export function Switch({
  onCheckedChange,
  colorPalette = 'green',
  size = 'md',
  className,
  children,
  ...input
}: SwitchProps) {
  return (
    <label className={classNames(styles.root, className)} data-color-palette={colorPalette}>
      <input
        {...input}
        type="checkbox"
        // biome-ignore lint/a11y/useAriaPropsForRole: a native checkbox exposes its state itself
        role="switch"
        className={classNames(styles.track, styles[size] ?? styles.md)}
        onChange={event => onCheckedChange?.(event.target.checked)}
      />
      {children && <span>{children}</span>}
    </label>
  )
}
