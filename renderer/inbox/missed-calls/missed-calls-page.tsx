import { useInfiniteQuery } from '@tanstack/react-query'
import { PhoneMissed } from 'lucide-react'
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { MissedCallsAnalyticsEvent } from '@/core/analytics/missed-calls-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { readServiceErrorMessage } from '@/core/cache/failures'
import { useIsNarrow } from '@/core/page/window-size'
import { useAllPhoneNumbersSingle } from '@/core/records/phone-numbers'
import { useUsersSelect } from '@/core/records/users'
import { useUserSession } from '@/core/session/use-user-session'
import { formatCount } from '@/core/texts/counts'
import { dateTimeRangeToDates } from '@/ui/date-range/date-range-presets'
import { DateTimeRangeButton } from '@/ui/date-range/date-time-range-button'
import { useInMemoryDateRange } from '@/ui/date-range/in-memory-date-range'
import { FilterButton } from '@/ui/filter/filter-button'
import { FilterChips } from '@/ui/filter/filter-chips'
import { usePolledInfiniteListProps } from '@/ui/list/infinite-list-props'
import { TableWithToolbarLayout } from '@/ui/list/table-with-toolbar-layout'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import {
  getMissedCallFilterSections,
  getSelectedFilterChips,
  getSelectedFilterIds,
  toMissedCallFilter,
} from './filters/missed-call-filters'
import { infiniteMissedCallListQuery } from './missed-call-list'
import { RefreshMissedCallsButton } from './refresh-button'
import { MissedCallsTable } from './table/missed-calls-table'

const MAX_CHIPS = 3

/** Lists missed calls and what was done about each. */
export function MissedCallsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  const { key } = useLocation()
  const trackView = useEffectEvent(() =>
    telemetry.track(AnalyticsNamespace.MISSED_CALLS, MissedCallsAnalyticsEvent.PageViewed, { nav_key: key }),
  )
  useEffect(() => trackView(), [])
  return pbxId !== undefined && <MissedCalls pbxId={pbxId} />
}

function MissedCalls({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const isNarrow = useIsNarrow()
  const [range, setRange] = useInMemoryDateRange()
  const [selectedFilters, setSelectedFilters] = useState<string[]>([])
  const phoneNumbers = useAllPhoneNumbersSingle()
  const { data: users } = useUsersSelect(pbxId)
  const sections = useMemo(
    () => getMissedCallFilterSections(t, selectedFilters, { users, phoneNumbers: phoneNumbers.data }),
    [t, selectedFilters, users, phoneNumbers.data],
  )
  const { after, before } = dateTimeRangeToDates(range)
  const query = infiniteMissedCallListQuery(pbxId, {
    ...toMissedCallFilter(selectedFilters),
    started_after: after,
    started_before: before,
  })
  const list = useInfiniteQuery(query)
  const infiniteListProps = usePolledInfiniteListProps(list, query.queryKey)
  const isFiltered = selectedFilters.length > 0 || Boolean(after || before)
  return (
    <TableWithToolbarLayout
      toolbar={
        <>
          <DateTimeRangeButton
            dateTimeRange={range}
            onValueChange={setRange}
            isOptional
            useQuickActionButton={isNarrow}
          />
          <FilterButton
            title={t('tooltips.filter')}
            filterData={sections}
            activeFiltersCount={selectedFilters.length}
            onFilterChangesApplied={applied =>
              setSelectedFilters(getSelectedFilterIds(selectedFilters, applied))
            }
            useQuickActionButton={isNarrow}
            isLoading={phoneNumbers.isLoading}
          />
          <FilterChips
            selectedFilters={getSelectedFilterChips(selectedFilters, sections)}
            maxChips={MAX_CHIPS}
            summary={t('missedCalls.filters.selectedCount', { count: selectedFilters.length })}
            onChange={setSelectedFilters}
          />
          <span role="status">
            {list.data &&
              !list.isPlaceholderData &&
              t('missedCalls.countLabel', {
                count: list.data.count,
                replace: { count: formatCount(list.data.count) },
              })}
          </span>
        </>
      }
      actions={<RefreshMissedCallsButton isLoading={list.isLoading} refetch={list.refetch} />}
    >
      <QueryContent
        query={list}
        errorTitle={t('missedCalls.errorLoadingMissedCalls')}
        getErrorDescription={error => readServiceErrorMessage(error) ?? t('missedCalls.pleaseTryAgainLater')}
      >
        {({ records: calls }) =>
          calls.length === 0 ? (
            <EmptyState
              icon={<PhoneMissed aria-hidden />}
              title={t(isFiltered ? 'callsList.noCallsFound' : 'missedCalls.emptyState')}
              description={t(isFiltered ? 'callsList.tryDifferentFilters' : 'missedCalls.emptyStateSubtitle')}
            />
          ) : (
            <MissedCallsTable pbxId={pbxId} calls={calls} infiniteListProps={infiniteListProps} />
          )
        }
      </QueryContent>
    </TableWithToolbarLayout>
  )
}
