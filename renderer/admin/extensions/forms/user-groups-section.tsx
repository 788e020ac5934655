import { useQuery } from '@tanstack/react-query'
import { useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { userGroupsQuery } from '@/core/records/user-groups'
import type { UserGroup } from '@/core/service/user-groups'
import { DetailSection } from '@/ui/card/detail-section'
import type { FormBinding } from '@/ui/fields/form-fields'
import {
  applySelectionChanges,
  type SelectionChanges,
  toggleSelectionChange,
} from '@/ui/fields/selection-changes'
import { QueryContent } from '@/ui/placeholder/query-content'
import { ExtensionPickList } from './extension-pick-list'

interface UserGroups {
  groups: UserGroup[]
  messageGroups: UserGroup[]
  total: number
}

interface UserGroupsSectionProps {
  form: FormBinding<{ user_group_ids: SelectionChanges }>
  /** Ids of the stored groups. */
  stored: readonly number[]
  pbxId: number
  description: string
}

/** The groups whose members may read what the extension receives. */
export function ExtensionUserGroupsSection({
  form: { values, change },
  stored,
  pbxId,
  description,
}: UserGroupsSectionProps) {
  const { t } = useTranslation()
  const groups = useQuery({ ...userGroupsQuery(pbxId), select: listItems })
  const selectionChanges = values.user_group_ids
  const assignedIds = useMemo(
    () => applySelectionChanges(stored, selectionChanges),
    [stored, selectionChanges],
  )
  const toggleGroup = useCallback(
    (id: number) => change({ user_group_ids: toggleSelectionChange(stored, selectionChanges, id) }),
    [change, stored, selectionChanges],
  )
  return (
    <DetailSection title={t('extensions.edit.userGroups')}>
      <p>{description}</p>
      <QueryContent query={groups}>
        {({ items, messageGroups, isComplete }) => (
          <ExtensionPickList
            items={items}
            otherLabels={messageGroups}
            isListComplete={isComplete}
            assignedIds={assignedIds}
            onToggle={toggleGroup}
            noun={t('extensions.edit.userGroupsNoun')}
          />
        )}
      </QueryContent>
    </DetailSection>
  )
}

function listItems({ groups, messageGroups, total }: UserGroups) {
  return {
    items: groups.map(({ id, name }) => ({ id, label: name })),
    messageGroups: new Map(messageGroups.map(({ id, name }) => [id, name])),
    isComplete: groups.length >= total,
  }
}
