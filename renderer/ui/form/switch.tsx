/*
 * Draws an on/off switch with an optional label from Ark UI's parts. The hidden input takes the
 * focus and carries the switch role, while the track and the thumb are what is seen. Properties
 * that are not named here go to the root.
 */
import { Switch as ArkSwitch } from '@ark-ui/react/switch'
import type { ComponentProps, Ref } from 'react'
import { classNames } from '../theme/class-names'
import type { ColorPalette } from '../theme/themes'
import styles from './switch.module.css'

interface SwitchProps extends Omit<ComponentProps<typeof ArkSwitch.Root>, 'ref' | 'value'> {
  value?: string | number
  colorPalette?: ColorPalette
  size?: 'xs' | 'sm' | 'md' | 'lg'
  /**
   * These are spread after `role` and `ref`, so they win over both.
   */
  inputProps?: ComponentProps<'input'>
  labelProps?: ComponentProps<typeof ArkSwitch.Label>
  /** The input, which has the focus. */
  ref?: Ref<HTMLInputElement>
  rootRef?: Ref<HTMLLabelElement>
}

export function Switch({
  value,
  colorPalette = 'green',
  size = 'md',
  inputProps,
  labelProps,
  ref,
  rootRef,
  className,
  children,
  ...root
}: SwitchProps) {
  // `value` is passed on only when it is given, so Ark's own default stays in force otherwise; the
  // number 0 still counts and becomes "0".
  return (
    <ArkSwitch.Root
      {...root}
      {...(value !== undefined && { value: String(value) })}
      ref={rootRef}
      className={classNames(styles.root, styles[size] ?? styles.md, className)}
      data-color-palette={colorPalette}
    >
      <ArkSwitch.HiddenInput role="switch" ref={ref} {...inputProps} />
      <ArkSwitch.Control className={styles.track}>
        <ArkSwitch.Thumb className={styles.thumb} />
      </ArkSwitch.Control>
      {children && <ArkSwitch.Label {...labelProps}>{children}</ArkSwitch.Label>}
    </ArkSwitch.Root>
  )
}
