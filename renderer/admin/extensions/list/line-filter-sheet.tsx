import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Extension } from '@/core/service/extensions'
import { FormField } from '@/ui/fields/form-field'
import { FilterSheet } from '@/ui/filter/filter-sheet'
import { QueryContent, type QueryContentProps } from '@/ui/placeholder/query-content'
import { Dropdown } from '@/ui/select/dropdown'
import { MultiSelectList } from '@/ui/select/multi-select-list'
import {
  getClearedLineFilter,
  getLineFilterOptions,
  type LineFilterValues,
  type UserOrLocationOption,
} from './line-filter'

interface LineFilterSheetProps {
  /** All lines of the PBX. Their users and locations are the options of the filter. */
  lines: QueryContentProps<Extension[]>['query']
  open: boolean
  onClose: () => void
  filter: LineFilterValues
  onChange: (filter: LineFilterValues) => void
  isStaff: boolean
}

export function LineFilterSheet({ lines, open, onClose, filter, onChange, isStaff }: LineFilterSheetProps) {
  const { t } = useTranslation()
  const { users, locations } = useMemo(() => getLineFilterOptions(lines.data ?? []), [lines.data])
  const [draft, setDraft] = useState(filter)
  const [wasOpen, setWasOpen] = useState(open)
  if (open !== wasOpen) {
    setWasOpen(open)
    if (open) setDraft(filter)
  }
  return (
    <FilterSheet
      open={open}
      title={t('extensions.filters.title')}
      texts={{
        apply: t('extensions.filters.apply'),
        clear: t('extensions.filters.clearFilters'),
        cancel: t('extensions.common.cancel'),
      }}
      onApply={() => onChange(draft)}
      onClear={() => onChange(getClearedLineFilter(isStaff))}
      onClose={onClose}
    >
      {isStaff && (
        <FormField label={t('extensions.filters.status')}>
          <Dropdown
            items={(['active', 'inactive', 'all'] as const).map(value => ({
              value,
              content: t(`extensions.filters.${value}`),
            }))}
            selectedValue={draft.status}
            onSelect={status => setDraft({ ...draft, status })}
          />
        </FormField>
      )}
      <QueryContent query={lines}>
        {() => (
          <>
            <FilterOptionList
              label={t('extensions.filters.assignedUser')}
              searchPlaceholder={t('extensions.filters.assignedUserPlaceholder')}
              options={users}
              selectedIds={draft.userIds}
              onChange={userIds => setDraft({ ...draft, userIds })}
            />
            <FilterOptionList
              label={t('extensions.filters.location')}
              searchPlaceholder={t('extensions.filters.locationPlaceholder')}
              options={locations}
              selectedIds={draft.locationIds}
              onChange={locationIds => setDraft({ ...draft, locationIds })}
            />
          </>
        )}
      </QueryContent>
    </FilterSheet>
  )
}

interface FilterOptionListProps {
  label: string
  searchPlaceholder: string
  options: readonly UserOrLocationOption[]
  selectedIds: readonly number[]
  onChange: (ids: number[]) => void
}

function FilterOptionList({
  label,
  searchPlaceholder,
  options,
  selectedIds,
  onChange,
}: FilterOptionListProps) {
  const { t } = useTranslation()
  const toggle = (id: number) =>
    onChange(
      selectedIds.includes(id) ? selectedIds.filter(selectedId => selectedId !== id) : [...selectedIds, id],
    )
  return (
    <FormField label={label}>
      <MultiSelectList
        collapsible={false}
        maxListHeight={220}
        options={options.map(({ id, name }) => ({ id: String(id), label: name }))}
        selectedIds={selectedIds.map(String)}
        onToggle={key => toggle(Number(key))}
        placeholder={label}
        searchPlaceholder={searchPlaceholder}
        emptyLabel={t('extensions.filters.noMatches')}
        noResultsLabel={t('extensions.filters.noMatches')}
        renderFooter={null}
      />
    </FormField>
  )
}
