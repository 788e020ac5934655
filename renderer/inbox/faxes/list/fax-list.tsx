import { useInfiniteQuery, useQueries } from '@tanstack/react-query'
import { Printer } from 'lucide-react'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'
import { FaxAnalyticsEvent } from '@/core/analytics/fax-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { queryClient } from '@/core/cache/query-client'
import { FaxStatus } from '@/core/formats/call-records'
import type { FaxRecord } from '@/core/service/faxes'
import { DirectionFilter } from '@/core/service/list-filters'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { usePolledInfiniteListProps } from '@/ui/list/infinite-list-props'
import { ListWithToolbarLayout } from '@/ui/list/list-with-toolbar-layout'
import { ScrollingList } from '@/ui/list/scrolling-list'
import { EmptySearchResults } from '@/ui/placeholder/empty-search-results'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { SearchInput } from '@/ui/search/search-input'
import { useDebouncedSearch } from '@/ui/search/use-debounced-search'
import { faxQuery, infiniteFaxListQuery } from '../fax-queries'
import { getFaxNumber } from '../format-fax'
import { FaxFilterBar } from './fax-filter-bar'
import { ALL, useFaxFilters } from './fax-filters'
import { FaxRow } from './fax-row'

interface FaxListProps {
  pbxId: number
  selectedId: number | undefined
}

export function FaxList({ pbxId, selectedId }: FaxListProps) {
  const { t } = useTranslation()
  const { search, field } = useDebouncedSearch({ cacheKey: ['faxes', pbxId] })
  const [filters, changeFilters] = useFaxFilters()
  const { directionFilter, extensionFilter, statusFilter } = filters
  const query = infiniteFaxListQuery(pbxId, {
    search: search || undefined,
    direction: directionFilter || undefined,
    extensionId: extensionFilter === ALL ? undefined : extensionFilter,
    isUnread: statusFilter === 'unread' || undefined,
  })
  const list = useInfiniteQuery(query)
  const infiniteListProps = usePolledInfiniteListProps(list, query.queryKey)
  const renderRow = useCallback(
    (_index: number, fax: FaxRecord, isSelected: boolean) => (
      <FaxRow fax={fax} isSelected={isSelected} search={search} />
    ),
    [search],
  )
  const isFiltered =
    directionFilter !== DirectionFilter.ALL || extensionFilter !== ALL || statusFilter !== ALL
  return (
    <ListWithToolbarLayout
      toolbar={
        <>
          <SearchInput
            {...field}
            inputLabel={t('faxViewList.searchLabel')}
            placeholder={t('faxViewList.searchPlaceholder')}
          />
          <FaxFilterBar pbxId={pbxId} filters={filters} onChange={changeFilters} />
        </>
      }
    >
      <QueryContent query={list}>
        {faxes => {
          if (faxes.length === 0 && search) return <EmptySearchResults search={field.value} />
          if (faxes.length === 0)
            return <NoFaxes isFiltered={isFiltered} pbxId={pbxId} selectedId={selectedId} />
          return (
            <>
              <PendingFaxes pbxId={pbxId} faxes={faxes} />
              <ScrollingList
                itemData={faxes}
                getItemKey={fax => fax.id}
                selectedItemIndex={faxes.findIndex(fax => fax.id === selectedId)}
                onBuildItemContent={renderRow}
                loadThresholdPercentage={0.25}
                {...infiniteListProps}
              />
            </>
          )
        }}
      </QueryContent>
    </ListWithToolbarLayout>
  )
}

/** Renders nothing. Its queries poll the pending faxes until they are sent. */
function PendingFaxes({ pbxId, faxes }: { pbxId: number; faxes: readonly FaxRecord[] }) {
  const pending = faxes.filter(({ status }) => status === FaxStatus.Pending)
  useQueries({ queries: pending.map(({ id }) => faxQuery(pbxId, id)) })
  return null
}

function NoFaxes({ isFiltered, pbxId, selectedId }: FaxListProps & { isFiltered: boolean }) {
  const { t } = useTranslation()
  /** An open fax may have left the list because it was read. A new fax is then addressed to its number. */
  const startNewFax = () => {
    const selectedFax = selectedId && queryClient.getQueryData(faxQuery(pbxId, selectedId).queryKey)
    setModalState('faxModal', { open: true, ...(selectedFax && { number: getFaxNumber(selectedFax) }) })
    telemetry.track(AnalyticsNamespace.FAXING, FaxAnalyticsEvent.QuickActionReply)
  }
  return (
    <EmptyState
      icon={<Printer aria-hidden />}
      title={t(isFiltered ? 'faxViewList.titleNoMatchingFaxes' : 'faxViewList.titleNoFaxes')}
      description={t(isFiltered ? 'faxViewList.subtitleTryRemovingFilters' : 'faxViewList.subtitleNoFaxes')}
      action={
        <VantriButton variant={ButtonVariant.Default_200} size="sm" onClick={startNewFax}>
          {t(isFiltered ? 'faxViewList.buttonTextStartFax' : 'faxViewList.buttonTextStartFirstFax')}
        </VantriButton>
      }
    />
  )
}
