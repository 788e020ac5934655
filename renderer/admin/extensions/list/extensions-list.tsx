import { useQuery } from '@tanstack/react-query'
import { Phone } from 'lucide-react'
import { useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useServerSideRecordList } from '@/core/cache/record-list'
import { allExtensionsQuery, paginatedExtensionsQuery } from '@/core/records/extensions'
import { ExtensionType } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { hasRole, isStaffOrSuperuser, isSuperuser } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { RecordTable } from '@/ui/list/record-table'
import { useRowSelection } from '@/ui/list/row-selection'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { ActiveStateDialog } from '../actions/active-state-dialog'
import { DeleteExtensionDialog } from '../actions/delete-extension-dialog'
import { EXTENSION_KINDS, type ExtensionListViewId, isManageableExtensionType } from '../extension-kinds'
import { AddExtensionButton } from './add-extension-button'
import { createExtensionColumns, getExtensionName } from './extension-columns'
import { LineListActionsMenu } from './line-actions'
import { countLineFilters, getInitialLineFilter, isSameLineFilter, toLineQueryParams } from './line-filter'
import { LineFilterSheet } from './line-filter-sheet'
import type { ExtensionMenuSelection } from './row-actions'
import { SelectedLineCount } from './selected-lines'

const PAGE_SIZES = [25, 50, 100, 250, 500]

interface ExtensionsListProps {
  pbxId: number
  view: ExtensionListViewId
  /** Ids of the users whose lines are shown at first. An empty list shows all lines. */
  assignedUserIds: readonly number[]
}

export function ExtensionsList({ pbxId, view, assignedUserIds }: ExtensionsListProps) {
  const { t } = useTranslation()
  const roles = useUserSession(session => session.userRoles)
  const isStaff = isStaffOrSuperuser(roles)
  const isLines = view === 'lines'
  const kind = EXTENSION_KINDS.find(entry => entry.view === view)
  const [filter, setFilter] = useState(() => getInitialLineFilter(assignedUserIds, isStaff))
  const [isFiltering, setIsFiltering] = useState(false)
  const [action, setAction] = useState<ExtensionMenuSelection>()
  const selection = useRowSelection<Extension>()
  const ordering = view === 'all' ? '-number' : 'name'
  const list = useServerSideRecordList({
    createQuery: query =>
      paginatedExtensionsQuery(pbxId, {
        ...query,
        type: kind?.type,
        ...(isLines && toLineQueryParams(filter)),
      }),
    ordering,
  })
  const [shownView, setShownView] = useState(view)
  if (view !== shownView) {
    setShownView(view)
    list.setOrdering(ordering)
  }
  // Hides the rows of the previous tab while those of the new one are loading.
  const rows = useMemo(
    () => list.rows?.filter(({ type }) => (kind ? type === kind.type : isManageableExtensionType(type))),
    [list.rows, kind],
  )
  // The options of the filter load after the first page.
  const allLines = useQuery({
    ...allExtensionsQuery(pbxId, ExtensionType.Line),
    enabled: isLines && (rows !== undefined || isFiltering),
  })
  const isSelecting = isLines && isSuperuser(roles)
  const existingLines = allLines.data
  useEffect(() => {
    if (!isSelecting) selection.replace([])
    // A colleague may have deleted some of the selected lines.
    else if (existingLines) selection.retain(({ id }) => existingLines.some(line => line.id === id))
  }, [selection, isSelecting, existingLines])
  const columns = useMemo(
    () => createExtensionColumns({ t, view, roles, rows: rows ?? [], onAction: setAction }),
    [t, view, roles, rows],
  )
  // The initial filter for active lines was not set by the user, so it doesn't count.
  const isNarrowed = list.search.trim() !== '' || !isSameLineFilter(filter, getInitialLineFilter([], isStaff))
  const filterCount = isLines ? countLineFilters(filter, isStaff) : 0
  const { page, pageSize, total } = list
  const range = { start: (page - 1) * pageSize + 1, end: Math.min(page * pageSize, total), total }
  const showsAll = pageSize === Number.POSITIVE_INFINITY
  const close = () => setAction(undefined)
  const noExtensions = (
    <EmptyState
      icon={<Phone size={32} aria-hidden />}
      title={t('extensions.list.noExtensions')}
      description={t('extensions.list.noExtensionsHint')}
    />
  )
  return (
    <>
      <RecordTable
        title={t(kind?.listLabel ?? 'extensions.viewModes.extensions')}
        list={{ ...list, rows }}
        columns={columns}
        search={{
          label: t('extensions.pagination.searchExtensions'),
          placeholder: t(`extensions.list.${isLines ? 'linesSearchPlaceholder' : 'searchPlaceholder'}`),
        }}
        filter={
          isLines
            ? {
                label: t('extensions.pagination.toggleFilters'),
                count: filterCount,
                isOpen: isFiltering,
                onToggle: () => setIsFiltering(!isFiltering),
              }
            : undefined
        }
        selection={
          isSelecting
            ? {
                rows: selection,
                pageLabel: t('extensions.row.selectAllLines'),
                getRowLabel: describeRow,
              }
            : undefined
        }
        actions={
          hasRole(roles, 'admin') && (
            <>
              {isLines && isStaff && (
                <LineListActionsMenu
                  pbxId={pbxId}
                  lines={list.isPlaceholderData ? [] : (rows ?? [])}
                  selection={selection}
                />
              )}
              <AddExtensionButton view={view} isStaff={isStaff} />
            </>
          )
        }
        paginationTexts="extensions.pagination"
        pageSizes={PAGE_SIZES}
        showAllOption
        showRecordRange={false}
        summary={
          <div>
            <p aria-live="polite">
              {t(`extensions.pagination.${showsAll ? 'showingAll' : 'showingRange'}`, range)}
            </p>
            {isSelecting && <SelectedLineCount selection={selection} />}
          </div>
        }
        emptyState={noExtensions}
        noResults={
          isNarrowed ? (
            <EmptyState
              icon={<Phone size={32} aria-hidden />}
              title={t('extensions.list.noMatch')}
              description={t('extensions.list.noMatchHint')}
            />
          ) : (
            noExtensions
          )
        }
      />
      {isLines && (
        <LineFilterSheet
          lines={allLines}
          open={isFiltering}
          onClose={() => setIsFiltering(false)}
          filter={filter}
          onChange={setFilter}
          isStaff={isStaff}
        />
      )}
      <DeleteExtensionDialog
        pbxId={pbxId}
        target={action?.kind === 'delete' ? action : undefined}
        otherExtensions={isSuperuser(roles) ? (rows ?? []) : []}
        onDeleted={id => selection.retain(line => line.id !== id)}
        onClose={close}
      />
      <ActiveStateDialog
        pbxId={pbxId}
        line={action?.kind === 'activity' ? action.extension : undefined}
        onClose={close}
      />
    </>
  )

  function describeRow(line: Extension): string {
    return t('extensions.row.selectLine', { name: getExtensionName(line) })
  }
}
