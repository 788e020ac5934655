/*
 * Wraps Ark UI's radio group in the app's styles. `RadioGroup` holds the choice and reports
 * changes, and each `Radio` inside it contributes one `value` through the props passed on to Ark's
 * item.
 */
import { RadioGroup as ArkRadioGroup } from '@ark-ui/react/radio-group'
import type { ComponentProps, Ref } from 'react'
import { classNames } from '../theme/class-names'
import type { ColorPalette } from '../theme/themes'
import styles from './choice.module.css'

interface RadioGroupProps extends ComponentProps<typeof ArkRadioGroup.Root> {
  colorPalette?: ColorPalette
}

/**
 * The palette is set once on the group's element, not on the single radios.
 */
export function RadioGroup({ colorPalette = 'brand', className, ...root }: RadioGroupProps) {
  return (
    <ArkRadioGroup.Root
      {...root}
      className={classNames(styles.group, className)}
      data-color-palette={colorPalette}
    />
  )
}

interface RadioProps extends Omit<ComponentProps<typeof ArkRadioGroup.Item>, 'ref'> {
  inputProps?: ComponentProps<'input'>
  /** The input, which has the focus. */
  ref?: Ref<HTMLInputElement>
  rootRef?: Ref<HTMLLabelElement>
}

/**
 * A `Radio` must be rendered inside a `RadioGroup`, from whose context Ark's item reads the
 * current choice. `ref` leads to the hidden input, `rootRef` to the label around it.
 */
export function Radio({ inputProps, ref, rootRef, className, children, ...item }: RadioProps) {
  return (
    <ArkRadioGroup.Item {...item} ref={rootRef} className={classNames(styles.root, className)}>
      <ArkRadioGroup.ItemHiddenInput ref={ref} {...inputProps} />
      <ArkRadioGroup.ItemControl className={classNames(styles.box, styles.round)}>
        <span className={styles.dot} />
      </ArkRadioGroup.ItemControl>
      {children && <ArkRadioGroup.ItemText>{children}</ArkRadioGroup.ItemText>}
    </ArkRadioGroup.Item>
  )
}
