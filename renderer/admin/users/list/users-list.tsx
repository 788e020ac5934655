import { Plus, Trash2, Users } from 'lucide-react'
import { type ReactNode, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { useServerSideRecordList } from '@/core/cache/record-list'
import type { PbxUser, UserAccount } from '@/core/service/users'
import { formatDateTime } from '@/core/texts/moments'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { VantriButton } from '@/ui/button/vantri-button'
import { CopyableText } from '@/ui/copy/copyable-text'
import { type RecordColumn, RecordTable } from '@/ui/list/record-table'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { NewUserDialog } from '../forms/new-user-dialog'
import { RemoveAndReplacePbxUserDialog, type UserToRemove } from '../removal/remove-and-replace-user-dialog'
import { getUserFullName } from '../user-name'
import { paginatedPbxUsersQuery } from '../users-queries'
import { RoleBadge } from './role-badge'
import { UserNameCell } from './user-name-cell'

interface UsersListProps {
  pbxId: number
  selectedId: number | undefined
}

export function UsersList({ pbxId, selectedId }: UsersListProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { search } = useLocation()
  const list = useServerSideRecordList({
    createQuery: query => paginatedPbxUsersQuery(pbxId, query),
    ordering: 'name',
  })
  const [isCreating, setIsCreating] = useState(false)
  const [userToRemove, setUserToRemove] = useState<UserToRemove>()
  const openUser = (userId: number) => navigate({ pathname: `/admin/users/${userId}`, search })
  const columns = useMemo(
    (): RecordColumn<PbxUser>[] => [
      {
        key: 'name',
        label: t('users.list.column.name'),
        width: 'minmax(9rem, 1.4fr)',
        sortField: 'name',
        render: renderAccountCell(user => <UserNameCell user={user} />),
      },
      {
        key: 'username',
        label: t('users.list.column.usernameOrEmail'),
        width: 'minmax(12rem, 1.8fr)',
        sortField: 'username',
        render: renderAccountCell(user => (
          <>
            <CopyableText value={user.username} />
            <CopyableText value={user.email} isMuted />
          </>
        )),
      },
      {
        key: 'role',
        label: t('users.list.column.role'),
        width: 'minmax(8rem, 1.3fr)',
        render: renderAccountCell(user => <RoleBadge role={user.role} />),
      },
      {
        key: 'faxEmail',
        label: t('users.list.column.faxEmail'),
        width: 'minmax(6rem, 0.9fr)',
        render: ({ sending_fax_email }) => sending_fax_email || '—',
      },
      {
        key: 'lastLogin',
        label: t('users.list.column.lastLogin'),
        width: 'minmax(10rem, 1fr)',
        sortField: 'last_sign_in_at',
        render: renderAccountCell(user => formatDateTime(user.last_sign_in_at)),
      },
      {
        key: 'lastUpdated',
        label: t('users.list.column.lastUpdated'),
        width: 'minmax(10rem, 1fr)',
        sortField: 'updated_at',
        render: renderAccountCell(user => formatDateTime(user.updated_at)),
      },
      {
        key: 'actions',
        label: t('users.list.column.action'),
        width: '3.5rem',
        render: renderAccountCell(user => {
          const name = getUserFullName(user)
          return (
            <IconButton
              actionIcon={Trash2}
              variant={IconButtonVariant.Destructive_000}
              size="sm"
              tooltipText={t('users.list.deleteUser', { name: name || t('users.list.defaultUserName') })}
              onClick={event => setUserToRemove({ id: user.id, name, button: event.currentTarget })}
            />
          )
        }),
      },
    ],
    [t],
  )
  return (
    <>
      <RecordTable
        title={t('users.list.title')}
        list={list}
        columns={columns}
        selectedId={list.rows?.find(({ user }) => user && user.id === selectedId)?.id}
        onRowClick={({ user }) => user && openUser(user.id)}
        actions={
          <VantriButton
            leftIcon={Plus}
            aria-label={t('users.list.newUserAriaLabel')}
            onClick={() => setIsCreating(true)}
          >
            {t('users.list.newUser')}
          </VantriButton>
        }
        search={{ label: t('users.list.searchAriaLabel'), placeholder: t('users.list.searchPlaceholder') }}
        emptyState={
          <EmptyState
            icon={<Users size={32} aria-hidden />}
            title={t('users.list.emptyNoUsersTitle')}
            description={t('users.list.emptyNoUsersDescription')}
          />
        }
      />
      <NewUserDialog
        pbxId={pbxId}
        open={isCreating}
        onClose={() => setIsCreating(false)}
        onCreated={openUser}
      />
      <RemoveAndReplacePbxUserDialog
        pbxId={pbxId}
        user={userToRemove}
        onClose={() => setUserToRemove(undefined)}
      />
    </>
  )
}

/** Leaves the cell empty for a member without an account. */
function renderAccountCell(render: (user: UserAccount) => ReactNode) {
  return ({ user }: PbxUser) => user && render(user)
}
