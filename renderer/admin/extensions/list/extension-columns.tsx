import type { TFunction } from 'i18next'
import { Link } from 'react-router'
import { isInactiveExtension } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import type { UserRoles } from '@/core/service/users'
import { appI18n } from '@/core/texts/app-i18n'
import { formatDateTime } from '@/core/texts/moments'
import { StatusBadge } from '@/ui/badge/status-badge'
import type { RecordColumn } from '@/ui/list/record-table'
import { type ExtensionListViewId, formatExtensionType, getExtensionFormPath } from '../extension-kinds'
import { canDelete, canEdit } from './extension-rights'
import { type ExtensionMenuSelection, ExtensionRowMenu } from './row-actions'

interface ColumnOptions {
  t: TFunction
  view: ExtensionListViewId
  roles: UserRoles | undefined
  rows: readonly Extension[]
  onAction: (action: ExtensionMenuSelection) => void
}

export function getExtensionName({ id, name, number }: Extension): string {
  return name || number || appI18n.t('extensions.row.extensionFallback', { id })
}

export function createExtensionColumns({
  t,
  view,
  roles,
  rows,
  onAction,
}: ColumnOptions): RecordColumn<Extension>[] {
  const showsState = view === 'all' || view === 'lines'
  const number: RecordColumn<Extension> = {
    key: 'number',
    label: t('extensions.columns.number'),
    width: 'minmax(6.5rem, 0.7fr)',
    sortField: 'number',
    render: extension => (
      <>
        {canEdit(roles, extension) ? (
          <Link to={getExtensionFormPath(extension.type, extension.id)}>{extension.number || '—'}</Link>
        ) : (
          extension.number || '—'
        )}
        {showsState && isInactiveExtension(extension) && (
          <>
            {' '}
            <StatusBadge
              status="inactive"
              config={{ inactive: { label: t('extensions.row.inactive'), colorPalette: 'gray' } }}
            />
          </>
        )}
      </>
    ),
  }
  const name: RecordColumn<Extension> = {
    key: 'name',
    label: t('extensions.columns.name'),
    width: 'minmax(8rem, 1.4fr)',
    sortField: 'name',
    render: getExtensionName,
  }
  const created = createDateColumn('created', 'created_at')
  const updated = createDateColumn(view === 'all' ? 'lastUpdated' : 'updated', 'updated_at')
  const actions: RecordColumn<Extension> = {
    key: 'actions',
    label: t('extensions.columns.actions'),
    width: '4.5rem',
    render: extension => (
      <ExtensionRowMenu extension={extension} view={view} roles={roles} onAction={onAction} />
    ),
  }
  switch (view) {
    case 'all':
      return [
        number,
        name,
        {
          key: 'type',
          label: t('extensions.columns.type'),
          width: 'minmax(9rem, 1fr)',
          render: ({ type }) => formatExtensionType(type),
        },
        updated,
        created,
        actions,
      ]
    case 'lines':
      return [
        number,
        name,
        {
          key: 'profile',
          label: t('extensions.columns.assignedProfile'),
          width: 'minmax(8rem, 1.2fr)',
          sortField: 'assigned_profile__name',
          render: ({ assigned_profile: profile, assigned_user: user }) => profile?.name || user?.name || '—',
        },
        {
          key: 'location',
          label: t('extensions.columns.location'),
          width: 'minmax(6.75rem, 1fr)',
          sortField: 'location__name',
          render: ({ location }) => location?.name || '—',
        },
        created,
        updated,
        actions,
      ]
    default:
      return [number, name, created, updated, ...(rows.some(row => canDelete(roles, row)) ? [actions] : [])]
  }

  function createDateColumn(
    label: 'created' | 'updated' | 'lastUpdated',
    field: 'created_at' | 'updated_at',
  ) {
    return {
      key: field,
      label: t(`extensions.columns.${label}`),
      width: 'minmax(10rem, 1fr)',
      sortField: field,
      render: (extension: Extension) => formatDateTime(extension[field]),
    }
  }
}
