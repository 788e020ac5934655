/*
 * Shows the message groups of one PBX in a table with search and sorting, where a click on a row
 * opens the group's details. The rows come from a server-side list, but the member count of each
 * row is loaded by its own cell. Staff and superusers also get a button that opens the creation
 * dialog and a menu for deleting a group. That menu stores the group and its button in `toDelete`,
 * which feeds the delete dialog; closing the dialog clears it again.
 */
import { EllipsisVertical, MessagesSquare, SearchX } from 'lucide-react'
import { useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { generatePath, Link, useNavigate } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { useServerSideRecordList } from '@/core/cache/record-list'
import { AppRoute } from '@/core/page/app-route'
import { paginatedMessageGroupsQuery } from '@/core/records/message-groups'
import type { MessageGroup } from '@/core/service/messaging'
import { isStaffOrSuperuser } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { formatDateTime } from '@/core/texts/moments'
import { StatusBadge } from '@/ui/badge/status-badge'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { VantriButton } from '@/ui/button/vantri-button'
import { DeleteDialog, type RecordToDelete } from '@/ui/dialog/delete-dialog'
import { type RecordColumn, RecordTable } from '@/ui/list/record-table'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { deleteGroup } from '../group-queries'
import { MessageGroupMemberCountCell } from './member-count-cell'
import { NewMessageGroupDialog } from './new-group-dialog'

/** The longest list that can be shown on a single page. */
const MAX_ROWS_ON_ONE_PAGE = 500

/**
 * Shared by the link in the name column and the click on a row, so that both lead to the same
 * page.
 */
const getPath = ({ id }: MessageGroup) =>
  generatePath(AppRoute.MESSAGING_GROUP_DETAIL, { groupId: String(id) })

export function MessageGroupsList({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  // Decides about both the create button and the column with the delete menu. Without the role,
  // the table has six columns instead of seven.
  const canManage = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  // `createQuery` gets the current list parameters and binds them to this PBX. The list starts out
  // sorted by name.
  const list = useServerSideRecordList({
    createQuery: query => paginatedMessageGroupsQuery(pbxId, query),
    ordering: 'name',
  })
  const [isCreating, setIsCreating] = useState(false)
  // Holds more than the id: the name appears in the question and in the success toast, and the
  // button is kept for returning the focus. `undefined` means that no deletion is in progress.
  const [toDelete, setToDelete] = useState<RecordToDelete>()
  // Memoized so that the table gets the same column array while only the dialogs' state changes.
  // `setToDelete` can be left out of the dependencies because React keeps state setters stable.
  const columns = useMemo(
    (): RecordColumn<MessageGroup>[] => [
      {
        key: 'name',
        label: t('messaging.list.columnGroupName'),
        width: 'minmax(10rem, 2fr)',
        sortField: 'name',
        render: group => <Link to={getPath(group)}>{group.name}</Link>,
      },
      {
        key: 'number',
        label: t('messaging.list.columnPrimarySms'),
        width: 'minmax(9rem, 1fr)',
        sortField: 'primary_phone_number',
        // A group can have several numbers, but the cell shows only the one marked as primary. If
        // none is marked, it shows two dashes.
        render: ({ phone_numbers }) =>
          phone_numbers.find(({ is_primary_sms }) => is_primary_sms)?.number_for_display ?? '--',
      },
      {
        key: 'members',
        label: t('messaging.list.columnMembers'),
        width: '5rem',
        // Has no `sortField`, as the count isn't part of the group record that the list is built
        // from.
        render: ({ id }) => <MessageGroupMemberCountCell pbxId={pbxId} groupId={id} />,
      },
      {
        key: 'status',
        label: t('messaging.list.columnSmsStatus'),
        width: '6rem',
        // The status is derived, not stored: one number of any kind is enough for "enabled", even
        // if none is primary, and an empty list gives "disabled".
        render: ({ phone_numbers }) => (
          <StatusBadge
            status={phone_numbers.length > 0 ? 'enabled' : 'disabled'}
            config={{
              enabled: { label: t('messaging.list.smsEnabled'), colorPalette: 'green' },
              disabled: { label: t('messaging.list.smsDisabled'), colorPalette: 'gray' },
            }}
          />
        ),
      },
      {
        key: 'created',
        label: t('messaging.list.columnCreated'),
        width: 'minmax(10rem, 1fr)',
        render: ({ created_at }) => formatDateTime(created_at),
      },
      {
        key: 'updated',
        label: t('messaging.list.columnUpdated'),
        width: 'minmax(10rem, 1fr)',
        sortField: 'updated_at',
        render: ({ updated_at }) => formatDateTime(updated_at),
      },
      ...(canManage
        ? [
            {
              key: 'actions',
              label: <span className="visually-hidden">{t('messaging.list.columnActions')}</span>,
              width: '3rem',
              // Only the fields that the dialog needs are copied from the row, together with the
              // button that the menu reports.
              render: ({ id, name }: MessageGroup) => (
                <GroupMenu name={name} onDelete={button => setToDelete({ id, name, button })} />
              ),
            },
          ]
        : []),
    ],
    [t, pbxId, canManage],
  )
  // The option to show all rows depends on the total: a list of 500 groups still offers it, one of
  // 501 doesn't. The text for a search without results quotes the search term without its outer
  // spaces.
  return (
    <>
      <RecordTable
        title={t('messaging.list.title')}
        list={list}
        columns={columns}
        showAllOption={list.total <= MAX_ROWS_ON_ONE_PAGE}
        onRowClick={group => navigate(getPath(group))}
        search={{
          label: t('messaging.list.searchPlaceholder'),
          placeholder: t('messaging.list.searchPlaceholder'),
        }}
        actions={
          canManage && (
            <VantriButton onClick={() => setIsCreating(true)}>
              {t('messaging.list.createButton')}
            </VantriButton>
          )
        }
        noResults={
          <EmptyState
            icon={<SearchX size={32} aria-hidden />}
            title={t('messaging.list.noResults')}
            description={t('messaging.list.noResultsDescription', { search: list.search.trim() })}
          />
        }
        emptyState={
          <EmptyState
            icon={<MessagesSquare size={32} aria-hidden />}
            title={t('messaging.list.empty')}
            description={t('messaging.list.emptyDescription')}
          />
        }
      />
      <NewMessageGroupDialog pbxId={pbxId} open={isCreating} onClose={() => setIsCreating(false)} />
      <DeleteDialog
        record={toDelete}
        title={t('messaging.list.deleteConfirmTitle')}
        getMessage={({ name }) => t('messaging.list.deleteConfirm', { name })}
        confirmLabel={t('messaging.list.delete')}
        cancelLabel={t('messaging.createModal.cancel')}
        remove={({ id }) => deleteGroup(id)}
        onError={failure =>
          showApiErrorToast(failure, {
            title: t('messaging.list.toast.deleteFailedTitle'),
            defaultDescription: t('messaging.list.toast.deleteFailedDescription'),
          })
        }
        onDeleted={() =>
          showSuccessToast({
            message: t('messaging.list.toast.deletedTitle'),
            description: t('messaging.list.toast.deletedDescription', { name: toDelete?.name }),
          })
        }
        onClose={() => setToDelete(undefined)}
      />
    </>
  )
}

interface GroupMenuProps {
  name: string
  /** Called with the button that opened the menu, where the focus returns after the dialog. */
  onDelete: (button: HTMLElement | null) => void
}

/**
 * The menu has a single item, so `onSelect` ignores which value was chosen and always asks for the
 * deletion.
 */
function GroupMenu({ name, onDelete }: GroupMenuProps) {
  const { t } = useTranslation()
  // Points at a wrapper, and the button is looked up inside it when an item is selected. The
  // callback gets null if no button is found there.
  const menuRef = useRef<HTMLSpanElement>(null)
  return (
    <span ref={menuRef}>
      <IconMenuButton
        icon={EllipsisVertical}
        variant={IconButtonVariant.Default_100}
        size="sm"
        ariaLabel={t('messaging.list.groupActions', { name })}
        items={[{ value: 'delete', content: t('messaging.list.delete') }]}
        onSelect={() => onDelete(menuRef.current?.querySelector('button') ?? null)}
      />
    </span>
  )
}
