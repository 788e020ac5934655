import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { UserSummary } from '@/core/service/users'
import { appI18n } from '@/core/texts/app-i18n'
import { Dropdown } from '@/ui/select/dropdown'

/** The id of a user, or one of the other entries of the menu. */
type AssigneeValue = number | 'unassigned' | 'loading'

interface Assignee {
  value: AssigneeValue
  content: string
  selectedLabel: string
  clickDisabled?: boolean
}

/** Returns one array for all rows of the table, since there may be hundreds of users and rows. */
export function useAssigneeOptions(users: readonly UserSummary[] | undefined): readonly Assignee[] {
  const { t } = useTranslation()
  return useMemo(
    () => [
      toAssignee('unassigned', t('missedCalls.assignedUser.unassigned')),
      ...(users?.map(({ id, full_name }) => toAssignee(id, full_name || formatUnknownUser(id))) ?? [
        { ...toAssignee('loading', t('missedCalls.assignedUser.loading')), clickDisabled: true },
      ]),
    ],
    [t, users],
  )
}

function toAssignee(value: AssigneeValue, name: string): Assignee {
  return { value, content: name, selectedLabel: name }
}

function formatUnknownUser(id: number): string {
  return appI18n.t('missedCalls.assignedUser.userFallback', { id })
}

interface AssigneeSelectProps {
  'aria-labelledby': string
  assignees: readonly Assignee[]
  userId: number | null
  onChange: (userId: number | null) => void
}

export function AssigneeSelect({ assignees, userId, onChange, ...names }: AssigneeSelectProps) {
  const isListed = userId === null || assignees.some(({ value }) => value === userId)
  return (
    <Dropdown<AssigneeValue>
      {...names}
      searchable
      items={isListed ? assignees : [...assignees, toAssignee(userId, formatUnknownUser(userId))]}
      selectedValue={userId ?? 'unassigned'}
      onSelect={value => onChange(typeof value === 'number' ? value : null)}
      menuOptions={{ width: '18rem' }}
    />
  )
}
