import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import type { GroupPermissions } from '@/core/service/user-groups'
import { FormField } from '@/ui/fields/form-field'
import { Dropdown } from '@/ui/select/dropdown'

const YES_NO_ITEMS = [
  { value: 1, content: 'userGroups.common.yes' },
  { value: 0, content: 'userGroups.common.no' },
]
const YES_NO_PIN_ITEMS = [...YES_NO_ITEMS, { value: 2, content: 'userGroups.common.requirePin' }]

export const GROUP_PERMISSION_FIELD_DEFINITIONS = [
  { field: 'internal_access', label: 'internal', items: YES_NO_PIN_ITEMS },
  { field: 'local_access', label: 'local', items: YES_NO_PIN_ITEMS },
  { field: 'domestic_long_distance_access', label: 'domesticLongDistance', items: YES_NO_PIN_ITEMS },
  { field: 'international_access', label: 'international', items: YES_NO_PIN_ITEMS },
  { field: 'toll_numbers_access', label: 'tollNumbers', items: YES_NO_PIN_ITEMS },
  { field: 'malicious_area_codes_access', label: 'maliciousAreaCodes', items: YES_NO_ITEMS },
  { field: 'super_access', label: 'superAccess', items: YES_NO_ITEMS },
  { field: 'eavesdropping_access', label: 'eavesdropping', items: YES_NO_ITEMS },
  { field: 'prompt_recording_access', label: 'promptRecording', items: YES_NO_ITEMS },
] as const

type GroupPermissionFieldProps = (typeof GROUP_PERMISSION_FIELD_DEFINITIONS)[number] & {
  value: number
  onChange: (change: Partial<GroupPermissions>) => void
}

/** Selects whether the members have one permission, for example for international calls. */
export const GroupPermissionField = memo(function GroupPermissionField({
  field,
  label,
  items,
  value,
  onChange,
}: GroupPermissionFieldProps) {
  const { t } = useTranslation()
  return (
    <FormField label={t(`userGroups.form.access.${label}`)}>
      <Dropdown items={items} selectedValue={value} onSelect={next => onChange({ [field]: next })} />
    </FormField>
  )
})
