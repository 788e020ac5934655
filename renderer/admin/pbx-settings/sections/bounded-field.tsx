import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { FormField } from '@/ui/fields/form-field'
import { createSingleFieldChange, type FormBinding } from '@/ui/fields/form-fields'
import { VantriInput } from '@/ui/fields/vantri-input'

interface BoundedIntegerFieldProps<Name extends string> {
  form: FormBinding<Record<Name, string>>
  name: Name
  label: string
  min: number
  max: number
}

/** A field for a whole number. A value out of range is reported as soon as the user leaves the field. */
export function BoundedIntegerField<Name extends string>({
  form,
  name,
  label,
  min,
  max,
}: BoundedIntegerFieldProps<Name>) {
  const { t } = useTranslation()
  const [wasBlurred, setWasBlurred] = useState(false)
  const value = form.values[name]
  const getRangeError = () => {
    if (!wasBlurred || value === '') return undefined
    if (Number(value) < min) return t('pbxSettings.validation.numericFieldMin', { min })
    return Number(value) > max ? t('pbxSettings.validation.numericFieldMax', { max }) : undefined
  }
  return (
    <FormField label={label} error={form.getError(name) ?? getRangeError()} required>
      <VantriInput
        inputMode="numeric"
        autoComplete="off"
        value={value}
        onFocus={() => setWasBlurred(false)}
        onBlur={() => setWasBlurred(true)}
        onChange={event =>
          form.change(createSingleFieldChange(name, event.currentTarget.value.replace(/\D/g, '')))
        }
      />
    </FormField>
  )
}
