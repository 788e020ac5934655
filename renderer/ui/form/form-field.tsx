import type { ReactNode } from 'react'
import { Field } from './field'

interface FormFieldProps {
  label: ReactNode
  /** Says what is wrong, and marks the control. */
  error?: string | undefined
  help?: ReactNode
  required?: boolean
  disabled?: boolean
  className?: string
  /** One control: a `VantriInput`, a `Dropdown` … */
  children: ReactNode
}

/** A control of a form with its label, its help and what is wrong with it. */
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
