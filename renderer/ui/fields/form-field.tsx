import type { ReactNode } from 'react'
import { Field } from './field'

interface FormFieldProps {
  label: ReactNode
  /** Error message. It also marks the control as invalid. */
  error?: string | undefined
  help?: ReactNode
  required?: boolean
  disabled?: boolean
  className?: string
  /** One control: a `VantriInput`, a `Dropdown` … */
  children: ReactNode
}

/** A form control with its label, help text and error. */
export function FormField({ label, error, help, children, ...field }: FormFieldProps) {
  return (
    <Field.Root {...field} invalid={error !== undefined}>
      <Field.Label>{label}</Field.Label>
      {children}
      {help && <Field.HelperText>{help}</Field.HelperText>}
      <Field.ErrorText>{error}</Field.ErrorText>
    </Field.Root>
  )
}
