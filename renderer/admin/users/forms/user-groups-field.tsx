import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { isEveryoneGroup, userGroupsQuery } from '@/core/records/user-groups'
import type { UserGroup } from '@/core/service/user-groups'
import { FormField } from '@/ui/fields/form-field'
import {
  applySelectionChanges,
  type SelectionChanges,
  toggleSelectionChange,
} from '@/ui/fields/selection-changes'
import { QueryContent } from '@/ui/placeholder/query-content'
import { MultiSelectList } from '@/ui/select/multi-select-list'

interface UserGroupsFieldProps {
  pbxId: number
  /** The ids of the user's groups. The options are disabled until they are known. */
  groupIds: readonly number[] | undefined
  selectionChanges: SelectionChanges
  onChange: (selectionChanges: SelectionChanges) => void
  error: string | undefined
}

/** Selects the user's groups on a PBX. Renders nothing if the PBX has none. */
export function UserGroupsField({
  pbxId,
  groupIds,
  selectionChanges,
  onChange,
  error,
}: UserGroupsFieldProps) {
  const { t } = useTranslation()
  const selectedIds = applySelectionChanges(groupIds ?? [], selectionChanges)
  const query = useQuery({ ...userGroupsQuery(pbxId), select: getSelectableGroups })
  if (query.data?.length === 0) return null
  return (
    <FormField data-wide label={t('users.pbxUserForm.userGroupsLabel')} error={error}>
      <QueryContent query={query}>
        {groups => (
          <MultiSelectList
            collapsible={false}
            maxListHeight={180}
            disabled={groupIds === undefined}
            options={groups.map(({ id, name }) => ({ id: String(id), label: name }))}
            selectedIds={groups.filter(({ id }) => selectedIds.includes(id)).map(({ id }) => String(id))}
            onToggle={key =>
              groupIds && onChange(toggleSelectionChange(groupIds, selectionChanges, Number(key)))
            }
            placeholder={t('users.pbxUserForm.userGroupsLabel')}
            searchPlaceholder={t('users.form.userGroups.searchPlaceholder')}
            noResultsLabel={t('users.form.userGroups.noResultsLabel')}
            renderFooter={count => t('users.pbxUserForm.userGroupsSelected', { count })}
          />
        )}
      </QueryContent>
    </FormField>
  )
}

/** Leaves out the group of all users, because no user can be removed from it. */
function getSelectableGroups({ groups }: { groups: UserGroup[] }): UserGroup[] {
  return groups.filter(group => !isEveryoneGroup(group))
}
