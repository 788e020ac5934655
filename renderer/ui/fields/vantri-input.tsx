import { Field } from '@ark-ui/react/field'
import type { ComponentProps } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './vantri-input.module.css'

interface VantriInputProps extends ComponentProps<typeof Field.Input> {
  /** The `webPhoneModal` variant has no styles, so the caller provides them. */
  variant?: 'vantri' | 'webPhoneModal'
}

/** The text field of dialogs and forms. Inside a `Field`, it has the label and the error text of that field. */
export function VantriInput({ variant = 'vantri', className, ...attributes }: VantriInputProps) {
  return (
    <Field.Input {...attributes} className={classNames(variant === 'vantri' && styles.input, className)} />
  )
}
