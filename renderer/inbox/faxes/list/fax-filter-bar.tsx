import { useQuery } from '@tanstack/react-query'
import { ArrowDownUp, Check } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { useInfiniteExtensions } from '@/core/records/extensions'
import { DirectionFilter } from '@/core/service/list-filters'
import { UnreadCountPill } from '@/ui/badge/unread-count-pill'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { ListToolbarRow } from '@/ui/list/list-toolbar-row'
import { FilterMenu } from '@/ui/menu/filter-menu'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { Dropdown } from '@/ui/select/dropdown'
import { unreadFaxCountsByMachineQuery } from '../fax-queries'
import { ALL, type FaxFilterValues } from './fax-filters'

interface FilterProps {
  filters: FaxFilterValues
  onChange: (next: Partial<FaxFilterValues>) => void
}

interface FaxFilterBarProps extends FilterProps {
  pbxId: number
}

export function FaxFilterBar({ pbxId, ...filter }: FaxFilterBarProps) {
  const machines = useInfiniteExtensions({ type: 'VirtualFaxMachine' })
  useValidateSelectedMachine(machines, filter)
  if ((machines.data?.length ?? 0) <= 1) {
    return (
      <ListToolbarRow>
        <FaxStatusFilter {...filter} />
        <FaxDirectionFilter {...filter} />
      </ListToolbarRow>
    )
  }
  return (
    <>
      <ListToolbarRow>
        <VirtualFaxFilter {...filter} pbxId={pbxId} machines={machines} />
        <FaxDirectionFilter {...filter} />
      </ListToolbarRow>
      <FaxStatusFilter {...filter} />
    </>
  )
}

/** Loads further pages until the selected machine is found. Resets the filter if the machine no longer exists. */
function useValidateSelectedMachine(
  machines: ReturnType<typeof useInfiniteExtensions>,
  filter: FilterProps,
): void {
  const { data, hasNextPage, isFetching, isError } = machines
  const selectedId = filter.filters.extensionFilter
  const isMissing =
    selectedId !== ALL &&
    data !== undefined &&
    !isFetching &&
    !isError &&
    data.every(({ id }) => id !== selectedId)
  const findSelectedMachine = useEffectEvent(() => {
    if (hasNextPage) void machines.fetchNextPage()
    else filter.onChange({ extensionFilter: ALL })
  })
  useEffect(() => {
    if (isMissing) findSelectedMachine()
  }, [isMissing])
}

function FaxStatusFilter({ filters, onChange }: FilterProps) {
  const { t } = useTranslation()
  return (
    <FilterMenu
      ariaLabel={t('a11y.filterGroup.fax')}
      selectedFilter={filters.statusFilter}
      options={[
        { value: 'unread', label: t('fax.filter.unread') },
        { value: ALL, label: t('fax.filter.all') },
      ]}
      onChange={value => onChange({ statusFilter: value === filters.statusFilter ? ALL : value })}
    />
  )
}

function FaxDirectionFilter({ filters, onChange }: FilterProps) {
  const { t } = useTranslation()
  const directions = [
    { value: DirectionFilter.ALL, text: t('fax.filter.all') },
    { value: DirectionFilter.OUTBOUND, text: t('fax.filter.sent') },
    { value: DirectionFilter.INBOUND, text: t('fax.filter.received') },
  ]
  const isFiltered = filters.directionFilter !== DirectionFilter.ALL
  return (
    <IconMenuButton
      icon={ArrowDownUp}
      variant={isFiltered ? IconButtonVariant.Active_200 : IconButtonVariant.Default_200}
      tooltipText={t('faxFilters.directionTooltip')}
      menuOptions={{ width: 300 }}
      items={directions.map(({ value, text }) => ({
        value,
        searchLabel: text,
        content: (
          <MenuListItem
            primaryText={text}
            rightContent={value === filters.directionFilter && <Check size={16} aria-hidden />}
          />
        ),
      }))}
      onSelect={value =>
        onChange({ directionFilter: value === filters.directionFilter ? DirectionFilter.ALL : value })
      }
    />
  )
}

interface VirtualFaxFilterProps extends FaxFilterBarProps {
  machines: ReturnType<typeof useInfiniteExtensions>
}

function VirtualFaxFilter({ pbxId, filters, onChange, machines }: VirtualFaxFilterProps) {
  const { t } = useTranslation()
  const { data: unreadCounts } = useQuery(unreadFaxCountsByMachineQuery(pbxId))
  const loadedMachines = machines.data ?? []
  const isSelectionLoaded = loadedMachines.some(({ id }) => id === filters.extensionFilter)
  return (
    <Dropdown<FaxFilterValues['extensionFilter']>
      aria-label={t('form.placeholder.selectVirtualFax')}
      placeholder={t('form.placeholder.selectVirtualFax')}
      items={[
        { value: ALL, content: t('faxFilters.allFaxes') },
        ...loadedMachines.map(({ id, name, number }) => {
          const unread = unreadCounts?.get(id) ?? 0
          return {
            value: id,
            searchLabel: name,
            selectedLabel: name,
            content: (
              <MenuListItem
                primaryText={name}
                secondaryText={String(number)}
                rightContent={unread > 0 && <UnreadCountPill count={unread} />}
              />
            ),
          }
        }),
      ]}
      selectedValue={isSelectionLoaded ? filters.extensionFilter : ALL}
      onSelect={extensionFilter => onChange({ extensionFilter })}
      onScrollEndReached={getInfiniteListProps(machines).onEndReached}
    />
  )
}
