import { type ComponentProps, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { StatusBadge } from '@/ui/badge/status-badge'
import { Dropdown } from '@/ui/select/dropdown'
import { FOLLOW_UP_STATUSES, type FollowUpStatus } from '../follow-up'

type Statuses = NonNullable<ComponentProps<typeof Dropdown<FollowUpStatus>>['items']>

/** Returns one array for all rows of the table. */
export function useFollowUpStatusOptions(): Statuses {
  const { t } = useTranslation()
  return useMemo(
    () =>
      FOLLOW_UP_STATUSES.map(({ value, text, colorPalette }) => {
        const label = t(text)
        return {
          value,
          searchLabel: label,
          content: <StatusBadge status={value} config={{ [value]: { label, colorPalette } }} />,
        }
      }),
    [t],
  )
}

interface FollowUpStatusSelectProps {
  'aria-labelledby': string
  statuses: Statuses
  status: FollowUpStatus
  onChange: (status: FollowUpStatus) => void
}

export function FollowUpStatusSelect({ statuses, status, onChange, ...names }: FollowUpStatusSelectProps) {
  return (
    <Dropdown<FollowUpStatus>
      {...names}
      items={statuses}
      selectedValue={status}
      onSelect={onChange}
      menuOptions={{ width: '18rem' }}
    />
  )
}
