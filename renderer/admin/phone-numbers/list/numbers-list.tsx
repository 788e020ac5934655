import { hashKey, useQuery } from '@tanstack/react-query'
import { Contact, SearchX } from 'lucide-react'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useRecordList } from '@/core/cache/record-list'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { isStaffOrSuperuser } from '@/core/session/roles'
import { useHasRole } from '@/core/session/use-has-role'
import { useUserSession } from '@/core/session/use-user-state'
import { VantriButton } from '@/ui/button/vantri-button'
import { RecordList } from '@/ui/list/record-list'
import { useRowSelection } from '@/ui/list/row-selection'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { NewNumberDialog } from '../forms/new-number-dialog'
import { formatNumber } from '../number-formats'
import { numberListQuery, providersQuery, statusesQuery } from '../number-queries'
import { BulkStatus } from './bulk-status'
import { loadListSettings, loadShowsFilters, storeShowsFilters, withStoredSettings } from './list-settings'
import { createNumberColumns, getNumberPath } from './number-columns'
import { countFilters, NumberFilters, type SelectedFilters, toNumberFilter } from './number-filters'
import styles from './numbers-list.module.css'

const PAGE_SIZES = [25, 50, 100, 250, 500]
/** With more numbers than this, the page size "All" is not offered. */
const MOST_ON_ONE_PAGE = 500

export function NumbersList({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const canCreate = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  const canEdit = useHasRole()('admin')
  const statuses = useQuery(statusesQuery()).data ?? []
  const providers = useQuery(providersQuery()).data ?? []

  const [filters, setFilters] = useState<SelectedFilters>({})
  const [showsFilters, setShowsFilters] = useState(loadShowsFilters)
  const [isCreating, setIsCreating] = useState(false)
  const [choices] = useState(loadListSettings)
  const filter = toNumberFilter(filters, statuses)
  const list = withStoredSettings(
    useRecordList({ ask: query => numberListQuery(pbxId, filter, query), ...choices }),
  )

  const selection = useRowSelection<PhoneNumberRecord>()
  const { search, ordering, page, pageSize } = list
  const shown = hashKey([filter, search, ordering, page, pageSize])
  // Numbers that are no longer visible are deselected, so that an action can't change them.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the effect must run when other rows are requested
  useEffect(() => selection.replace([]), [shown, selection])

  const columns = useMemo(() => createNumberColumns(t), [t])
  const describeRow = useCallback(
    ({ number }: PhoneNumberRecord) => t('phoneNumbers.bulk.selectRow', { number: formatNumber(number) }),
    [t],
  )
  const toggleFilters = () => {
    setShowsFilters(!showsFilters)
    storeShowsFilters(!showsFilters)
  }
  return (
    <>
      <RecordList
        title={t('phoneNumbers.list.title')}
        list={list}
        columns={columns}
        minWidth="68.5rem"
        onRowPressed={record => navigate(getNumberPath(record))}
        search={{
          label: t('phoneNumbers.list.searchPlaceholder'),
          placeholder: t('phoneNumbers.list.searchPlaceholder'),
        }}
        filter={{
          label: t('phoneNumbers.list.filterButton'),
          count: countFilters(filters),
          isOpen: showsFilters,
          onToggle: toggleFilters,
        }}
        selection={
          canEdit ? { rows: selection, pageLabel: t('phoneNumbers.bulk.selectAll'), describeRow } : undefined
        }
        actions={
          canCreate && (
            <VantriButton onClick={() => setIsCreating(true)}>
              {t('phoneNumbers.list.createButton')}
            </VantriButton>
          )
        }
        notice={
          <div className={styles.above}>
            {showsFilters && (
              <NumberFilters
                filters={filters}
                onChange={setFilters}
                statuses={statuses}
                providers={providers}
              />
            )}
            <BulkStatus selection={selection} statuses={statuses} />
          </div>
        }
        errorTitle={t('phoneNumbers.list.error')}
        nothingYet={
          <EmptyState icon={<Contact size={32} aria-hidden />} title={t('phoneNumbers.list.empty')} />
        }
        nothingFound={
          <EmptyState icon={<SearchX size={32} aria-hidden />} title={t('phoneNumbers.list.noResults')} />
        }
        paginationTexts="phoneNumbers.pagination"
        pageSizes={PAGE_SIZES}
        offersAll={list.total <= MOST_ON_ONE_PAGE}
      />
      <NewNumberDialog pbxId={pbxId} open={isCreating} onClose={() => setIsCreating(false)} />
    </>
  )
}
