import { FormField } from '@/ui/fields/form-field'
import { VantriInput } from '@/ui/fields/vantri-input'

interface ReadOnlyFieldProps {
  label: string
  value: string
  help?: string
}

/** A value that the phone reports, or that is derived from other fields. */
export function ReadOnlyField({ label, value, help }: ReadOnlyFieldProps) {
  return (
    <FormField label={label} help={help}>
      <VantriInput readOnly value={value} />
    </FormField>
  )
}
