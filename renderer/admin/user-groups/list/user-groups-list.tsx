import { useQuery } from '@tanstack/react-query'
import { Pencil, Plus, Trash2, Users } from 'lucide-react'
import { useCallback, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { generatePath, Link, useNavigate } from 'react-router'
import { useClientSideRecordList } from '@/core/cache/record-list'
import { AppRoute } from '@/core/page/app-route'
import { userGroupsQuery } from '@/core/records/user-groups'
import type { UserGroup } from '@/core/service/user-groups'
import { useHasRole } from '@/core/session/use-has-role'
import { formatCount } from '@/core/texts/counts'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { VantriButton } from '@/ui/button/vantri-button'
import { type RecordColumn, RecordTable } from '@/ui/list/record-table'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { AlertBanner } from '@/ui/text/alert-banner'
import { pbxUserNamesQuery } from '../pbx-user-queries'
import { AccessCell } from './access-cell'
import { DeleteUserGroupDialog, type UserGroupToDelete } from './delete-group-dialog'
import styles from './user-groups-list.module.css'

const ACCESS_COLUMNS = [
  { field: 'internal_access', label: 'internal', name: 'internal' },
  { field: 'local_access', label: 'local', name: 'local' },
  { field: 'domestic_long_distance_access', label: 'longDistance', name: 'domesticLongDistance' },
  { field: 'international_access', label: 'international', name: 'international' },
] as const

interface UserGroupsListProps {
  pbxId: number
}

export function UserGroupsList({ pbxId }: UserGroupsListProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const canManage = useHasRole()('super')
  const groups = useQuery(userGroupsQuery(pbxId))
  const users = useQuery(pbxUserNamesQuery(pbxId))
  // The map keeps the alphabetical order of the query, so the members of each group need no sorting.
  const names = useMemo(() => new Map(users.data?.map(({ id, name }) => [id, name])), [users.data])
  const getSearchText = useCallback(
    ({ name, users }: UserGroup) => [name, ...users.map(id => names.get(id))].join('\n'),
    [names],
  )
  const records = groups.data?.groups
  const list = useClientSideRecordList({ query: groups, records, readText: getSearchText })
  const [groupToDelete, setGroupToDelete] = useState<UserGroupToDelete>()

  const columns = useMemo((): RecordColumn<UserGroup>[] => {
    const getGroupPath = ({ id }: UserGroup) =>
      generatePath(AppRoute.USER_GROUP_EDIT, { userGroupId: String(id) })
    return [
      {
        key: 'name',
        label: t('userGroups.list.column.name'),
        width: 'minmax(8rem, 1fr)',
        render: group => (
          <>
            <Link to={getGroupPath(group)}>{group.name}</Link>
            {group.auto_generated && <span className={styles.muted}> ({t('userGroups.common.auto')})</span>}
          </>
        ),
      },
      {
        key: 'members',
        label: t('userGroups.list.column.members'),
        width: 'minmax(9rem, 2fr)',
        render: ({ users }) => <Members ids={users} names={names} />,
      },
      ...ACCESS_COLUMNS.map(({ field, label, name }) => ({
        key: field,
        label: t(`userGroups.list.column.${label}`),
        width: '4.75rem',
        render: (group: UserGroup) => (
          <AccessCell label={t(`userGroups.list.column.${name}`)} access={group[field]} />
        ),
      })),
      ...(canManage
        ? [
            {
              key: 'actions',
              label: t('userGroups.list.column.action'),
              width: '5rem',
              render: (group: UserGroup) => (
                // biome-ignore lint/a11y/useSemanticElements: a group of buttons, not of fields
                <div role="group" aria-label={t('userGroups.list.actionsForGroup', { name: group.name })}>
                  <IconButton
                    actionIcon={Pencil}
                    variant={IconButtonVariant.Default_100}
                    size="sm"
                    tooltipText={t('userGroups.list.editGroup', { name: group.name })}
                    onClick={() => navigate(getGroupPath(group))}
                  />
                  <DeleteButton group={group} onDelete={setGroupToDelete} />
                </div>
              ),
            },
          ]
        : []),
    ]
  }, [t, names, canManage, navigate])

  const shown = records?.length ?? 0
  const total = groups.data?.total ?? 0
  return (
    <>
      <RecordTable
        title={t('userGroups.list.title')}
        list={list}
        columns={columns}
        search={{
          label: t('userGroups.list.searchAriaLabel'),
          placeholder: t('userGroups.list.searchPlaceholder'),
        }}
        actions={
          canManage && (
            <VantriButton
              leftIcon={Plus}
              aria-label={t('userGroups.list.createNewAriaLabel')}
              onClick={() => navigate(AppRoute.USER_GROUP_ADD)}
            >
              {t('userGroups.list.createNew')}
            </VantriButton>
          )
        }
        notice={
          total > shown && (
            <AlertBanner role="status">
              {t('userGroups.list.truncatedWarning', {
                shown: formatCount(shown),
                total: formatCount(total),
              })}
            </AlertBanner>
          )
        }
        // The search includes the members' names, so a search without results is final only once they have loaded.
        noResults={users.data ? undefined : <QueryContent query={users}>{() => null}</QueryContent>}
        emptyState={
          <EmptyState
            icon={<Users size={32} aria-hidden />}
            title={t('userGroups.list.emptyTitle')}
            description={t('userGroups.list.emptyDescription')}
          />
        }
      />
      <DeleteUserGroupDialog
        pbxId={pbxId}
        group={groupToDelete}
        onClose={() => setGroupToDelete(undefined)}
      />
    </>
  )
}

function Members({ ids, names }: { ids: readonly number[]; names: ReadonlyMap<number, string> }) {
  const members = new Set(ids)
  const memberNames = [...names].filter(([id, name]) => name && members.has(id)).map(([, name]) => name)
  return (
    <>
      {ids.length}
      {memberNames.length > 0 && <p className={styles.members}>{memberNames.join(', ')}</p>}
    </>
  )
}

interface DeleteButtonProps {
  group: UserGroup
  onDelete: (group: UserGroupToDelete) => void
}

function DeleteButton({ group, onDelete }: DeleteButtonProps) {
  const { t } = useTranslation()
  const { id, name, auto_generated: isGenerated } = group
  return (
    <IconButton
      actionIcon={Trash2}
      variant={IconButtonVariant.Destructive_000}
      size="sm"
      // Not `disabled`, so that the tooltip can explain why the group can't be deleted.
      aria-disabled={isGenerated}
      ariaLabel={t(isGenerated ? 'userGroups.list.deleteGroupDisabled' : 'userGroups.list.deleteGroup', {
        name,
      })}
      tooltipText={
        isGenerated
          ? t('userGroups.list.autoGeneratedDeleteTooltip')
          : t('userGroups.list.deleteGroup', { name })
      }
      onClick={event => !isGenerated && onDelete({ id, name, button: event.currentTarget })}
    />
  )
}
