// Basic form fields. Each shows and changes the value of the form that has its `name`.
import type { ReactNode } from 'react'
import { Dropdown } from '@/ui/select/dropdown'
import { FormField } from './form-field'
import type { ReportDeletedOption } from './record-form'
import { Switch } from './switch'
import { VantriInput } from './vantri-input'

/** The part of a form that its fields use. */
export interface FormBinding<Values> {
  values: Readonly<Values>
  change: (next: Partial<Values>) => void
  getError: (name: keyof Values & string) => string | undefined
  reportDeletedOption?: ReportDeletedOption
}

interface CommonFieldProps {
  label: string
  help?: ReactNode
  required?: boolean
  disabled?: boolean
}

interface TextFieldProps<Name extends string> extends CommonFieldProps {
  form: FormBinding<Record<Name, string>>
  name: Name
  /** Replaces the error that the form has found for this field. */
  error?: string | undefined
  placeholder?: string
  maxLength?: number
  inputMode?: 'numeric' | 'tel' | 'email'
  type?: 'text' | 'password' | 'date'
  autoFocus?: boolean
  onBlur?: () => void
}

export function TextField<Name extends string>({
  form,
  name,
  label,
  help,
  required = false,
  disabled = false,
  error = form.getError(name),
  ...input
}: TextFieldProps<Name>) {
  return (
    <FormField {...{ label, help, required, disabled, error }}>
      <VantriInput
        // Otherwise the browser would store the text and suggest it for the next record.
        autoComplete={input.type === 'password' ? 'new-password' : 'off'}
        {...input}
        value={form.values[name]}
        onChange={event => form.change(createSingleFieldChange(name, event.currentTarget.value))}
      />
    </FormField>
  )
}

interface IntegerFieldProps<Name extends string> {
  form: FormBinding<Record<Name, string>>
  name: Name
  label: string
}

/** A field for a non-negative integer. It can be empty. */
export function IntegerField<Name extends string>({ form, ...field }: IntegerFieldProps<Name>) {
  const digitsOnly: FormBinding<Record<Name, string>> = {
    ...form,
    change: next =>
      form.change(createSingleFieldChange(field.name, next[field.name]?.replace(/\D/g, '') ?? '')),
  }
  return <TextField {...field} form={digitsOnly} inputMode="numeric" maxLength={6} />
}

interface SelectFieldProps<Values, Name extends keyof Values & string> extends CommonFieldProps {
  form: FormBinding<Values>
  name: Name
  items: readonly { value: Values[Name]; content: string }[]
  /** Shown while no item is selected. */
  placeholder?: string | undefined
}

export function SelectField<Values, Name extends keyof Values & string>({
  form,
  name,
  items,
  placeholder = '',
  disabled = false,
  ...field
}: SelectFieldProps<Values, Name>) {
  return (
    <FormField {...field} disabled={disabled} error={form.getError(name)}>
      <Dropdown
        items={items}
        placeholder={placeholder}
        disabled={disabled}
        selectedValue={form.values[name]}
        onSelect={value => form.change(createSingleFieldChange<Values, Name>(name, value))}
      />
    </FormField>
  )
}

interface SwitchFieldProps<Name extends string> {
  form: FormBinding<Record<Name, boolean>>
  name: Name
  label: string
  disabled?: boolean
}

export function SwitchField<Name extends string>({ form, name, label, disabled }: SwitchFieldProps<Name>) {
  return (
    <Switch
      checked={form.values[name]}
      disabled={disabled}
      onCheckedChange={isOn => form.change(createSingleFieldChange(name, isOn))}
    >
      {label}
    </Switch>
  )
}

/** Returns an object that contains only this field, for `form.change`. */
export function createSingleFieldChange<Values, Name extends keyof Values>(
  name: Name,
  value: Values[Name],
): Partial<Values> {
  const next: Partial<Values> = {}
  next[name] = value
  return next
}
