import { ChevronDown } from 'lucide-react'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { CallDirection } from '@/core/formats/call-records'
import { ButtonVariant } from '@/ui/button/vantri-button'
import { ReportingDropdownButton } from '@/ui/menu/menu-button'
import { MenuPlacement } from '@/ui/menu/popup'
import { FilterFieldLayout } from '../filters/filter-field-layout'
import { MultiSelectFilter } from '../filters/multi-select-filter'

const DIRECTIONS = ['all', CallDirection.Inbound, CallDirection.Outbound] as const
export type ReportCallDirection = (typeof DIRECTIONS)[number]

interface ExtensionReportFilterFieldsProps {
  direction: ReportCallDirection
  onDirectionChange: (direction: ReportCallDirection) => void
  /** Extensions that had calls in the period. */
  extensions: readonly string[]
  getLabel: (extension: string) => string
  selected: readonly string[]
  onChange: (extensions: string[]) => void
}

export function ExtensionReportFilterFields({
  direction,
  onDirectionChange,
  extensions,
  getLabel,
  selected,
  onChange,
}: ExtensionReportFilterFieldsProps) {
  const { t } = useTranslation()
  const options = useMemo(
    () =>
      extensions
        .map(value => ({ value, label: getLabel(value) }))
        .sort((one, other) => one.label.localeCompare(other.label)),
    [extensions, getLabel],
  )
  return (
    <>
      <FilterFieldLayout label={t('extensionComparisonFilters.directionLabel')}>
        <ReportingDropdownButton
          variant={ButtonVariant.Default_200}
          rightIcon={ChevronDown}
          items={DIRECTIONS.map(value => {
            const label = t(`extensionComparisonFilters.direction.${value}`)
            return { value, content: label, buttonLabel: label }
          })}
          selectedIndex={DIRECTIONS.indexOf(direction)}
          onSelect={onDirectionChange}
          menuOptions={{ width: '12.5rem', placement: MenuPlacement.BottomLeft }}
        />
      </FilterFieldLayout>
      <MultiSelectFilter
        label={t('extensionComparisonFilters.extensionsLabel')}
        placeholder={t('extensionMultiDropdown.allExtensions')}
        formatSummary={count => t('extensionPills.extensionsSelected', { count })}
        {...{ options, selected, getLabel, onChange }}
      />
    </>
  )
}
