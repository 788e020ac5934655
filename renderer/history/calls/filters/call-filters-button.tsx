import { useTranslation } from 'react-i18next'
import { useSearchParamsState } from '@/core/page/search-params'
import { useUsersSelect } from '@/core/records/users'
import { useUserSession } from '@/core/session/use-user-session'
import { FilterButton } from '@/ui/filter/filter-button'
import { countSelectedFilterItems } from '@/ui/filter/filter-sections'
import { getCallFilterSections, getParamsWithCallFilters } from './call-filters'

interface CallFiltersButtonProps {
  pbxId: number
  isCompact: boolean
}

export function CallFiltersButton({ pbxId, isCompact }: CallFiltersButtonProps) {
  const { t } = useTranslation()
  const [params, changeParams] = useSearchParamsState()
  const { data: users } = useUsersSelect(pbxId)
  const options = {
    users,
    assistants: useUserSession(session => session.botProfiles),
    hasSentiments: useUserSession(session => session.callAnalyticsEnabled) === true,
  }
  const sections = getCallFilterSections(params, options)
  return (
    <FilterButton
      title={t('callFilters.buttonTitle')}
      filterData={sections}
      activeFiltersCount={countSelectedFilterItems(sections)}
      onFilterChangesApplied={applied => changeParams(current => getParamsWithCallFilters(current, applied))}
      useQuickActionButton={isCompact}
    />
  )
}
