import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import type { GroupPermissions } from '@/core/service/user-groups'
import { FormField } from '@/ui/fields/form-field'
import { Dropdown } from '@/ui/select/dropdown'

const SWITCH = [
  { value: 1, content: 'userGroups.common.yes' },
  { value: 0, content: 'userGroups.common.no' },
]
const WITH_PIN = [...SWITCH, { value: 2, content: 'userGroups.common.requirePin' }]

export const GROUP_PERMISSION_FIELDS = [
  { field: 'internal_access', label: 'internal', items: WITH_PIN },
  { field: 'local_access', label: 'local', items: WITH_PIN },
  { field: 'domestic_long_distance_access', label: 'domesticLongDistance', items: WITH_PIN },
  { field: 'international_access', label: 'international', items: WITH_PIN },
  { field: 'toll_numbers_access', label: 'tollNumbers', items: WITH_PIN },
  { field: 'malicious_area_codes_access', label: 'maliciousAreaCodes', items: SWITCH },
  { field: 'super_access', label: 'superAccess', items: SWITCH },
  { field: 'eavesdropping_access', label: 'eavesdropping', items: SWITCH },
  { field: 'prompt_recording_access', label: 'promptRecording', items: SWITCH },
] as const

type AccessFieldProps = (typeof GROUP_PERMISSION_FIELDS)[number] & {
  value: number
  onChange: (change: Partial<GroupPermissions>) => void
}

/** Selects whether the members may make one kind of call. */
export const GroupPermissionField = memo(function AccessField({
  field,
  label,
  items,
  value,
  onChange,
}: AccessFieldProps) {
  const { t } = useTranslation()
  return (
    <FormField label={t(`userGroups.form.access.${label}`)}>
      <Dropdown items={items} selectedValue={value} onSelect={next => onChange({ [field]: next })} />
    </FormField>
  )
})
