import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { isEveryoneGroup, userGroupsQuery } from '@/core/records/user-groups'
import type { UserGroup } from '@/core/service/user-groups'
import { FormField } from '@/ui/form/form-field'
import { applyTicks, type Ticks, toggle } from '@/ui/form/ticks'
import { Loaded } from '@/ui/placeholder/loaded'
import { MultiSelectList } from '@/ui/select/multi-select-list'

interface UserGroupsFieldProps {
  pbxId: number
  /** Those that the person is in. While nobody knows them, none can be chosen. */
  stored: readonly number[] | undefined
  ticks: Ticks
  onChange: (ticks: Ticks) => void
  error: string | undefined
}

/** The user groups that somebody belongs to on a PBX; one without groups has no such field. */
export function UserGroupsField({ pbxId, stored, ticks, onChange, error }: UserGroupsFieldProps) {
  const { t } = useTranslation()
  const chosen = applyTicks(stored ?? [], ticks)
  const query = useQuery({ ...userGroupsQuery(pbxId), select: listChoices })
  if (query.data?.length === 0) return null
  return (
    <FormField data-wide label={t('users.pbxUserForm.userGroupsLabel')} error={error}>
      <Loaded query={query}>
        {groups => (
          <MultiSelectList
            collapsible={false}
            maxListHeight={180}
            disabled={stored === undefined}
            options={groups.map(({ id, name }) => ({ id: String(id), label: name }))}
            selectedIds={groups.filter(({ id }) => chosen.includes(id)).map(({ id }) => String(id))}
            onToggle={key => stored && onChange(toggle(stored, ticks, Number(key)))}
            placeholder={t('users.pbxUserForm.userGroupsLabel')}
            searchPlaceholder={t('users.form.userGroups.searchPlaceholder')}
            noResultsLabel={t('users.form.userGroups.noResultsLabel')}
            renderFooter={count => t('users.pbxUserForm.userGroupsSelected', { count })}
          />
        )}
      </Loaded>
    </FormField>
  )
}

/** Whoever joins the PBX is in the group of everybody, and stays there. */
function listChoices({ groups }: { groups: UserGroup[] }): UserGroup[] {
  return groups.filter(group => !isEveryoneGroup(group))
}
