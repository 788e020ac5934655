/*
 * Wraps the Ark UI checkbox in the app's styles. The remaining props, such as `checked` and
 * `onCheckedChange`, go to Ark's root, which holds the state, while `ref` and `inputProps` go to
 * the hidden input.
 */
import { Checkbox as ArkCheckbox } from '@ark-ui/react/checkbox'
import { Check, Minus } from 'lucide-react'
import type { ComponentProps, ReactNode, Ref } from 'react'
import { classNames } from '../theme/class-names'
import type { ColorPalette } from '../theme/themes'
import styles from './choice.module.css'

interface CheckboxProps extends Omit<ComponentProps<typeof ArkCheckbox.Root>, 'ref'> {
  /** Takes the place of the check mark. */
  icon?: ReactNode
  colorPalette?: ColorPalette
  /**
   * Spread after `ref` on the input. A checkbox without children has no label text, so its
   * accessible name can be given here.
   */
  inputProps?: ComponentProps<'input'>
  /** The input, which has the focus. */
  ref?: Ref<HTMLInputElement>
  rootRef?: Ref<HTMLLabelElement>
}

export function Checkbox({
  icon,
  colorPalette = 'brand',
  inputProps,
  ref,
  rootRef,
  className,
  children,
  ...root
}: CheckboxProps) {
  // The class names and the palette come after `root`, so that spreading it can't replace them.
  return (
    <ArkCheckbox.Root
      {...root}
      ref={rootRef}
      className={classNames(styles.root, className)}
      data-color-palette={colorPalette}
    >
      <ArkCheckbox.HiddenInput ref={ref} {...inputProps} />
      <ArkCheckbox.Control className={styles.box}>
        <ArkCheckbox.Indicator>
          {icon ?? <Check className={styles.mark} strokeWidth={3} />}
        </ArkCheckbox.Indicator>
        <ArkCheckbox.Indicator indeterminate>
          <Minus className={styles.mark} strokeWidth={3} />
        </ArkCheckbox.Indicator>
      </ArkCheckbox.Control>
      {children && <ArkCheckbox.Label>{children}</ArkCheckbox.Label>}
    </ArkCheckbox.Root>
  )
}
