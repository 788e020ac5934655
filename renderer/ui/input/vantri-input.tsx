import { Field } from '@ark-ui/react/field'
import type { ComponentProps } from 'react'
import { classNames } from '../theme/class-names'
import styles from './vantri-input.module.css'

interface VantriInputProps extends ComponentProps<typeof Field.Input> {
  /** `webPhoneModal` has no look of its own. */
  variant?: 'vantri' | 'webPhoneModal'
}

/** The text field of dialogs and forms; inside a `Field` it belongs to the field's label. */
export function VantriInput({ variant = 'vantri', className, ...attributes }: VantriInputProps) {
  return (
    <Field.Input {...attributes} className={classNames(variant === 'vantri' && styles.input, className)} />
  )
}
