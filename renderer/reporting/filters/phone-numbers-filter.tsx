import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useAllPhoneNumbersSingle } from '@/core/records/phone-numbers'
import { MultiSelectFilter } from './multi-select-filter'

const MAX_CHIP_LENGTH = 15

interface PhoneNumbersFilterProps {
  selected: readonly string[]
  onChange: (numbers: string[]) => void
}

export function PhoneNumbersFilter({ selected, onChange }: PhoneNumbersFilterProps) {
  const { t } = useTranslation()
  const { data, errorUpdateCount, refetch } = useAllPhoneNumbersSingle()
  const options = useMemo(
    () =>
      data?.map(({ number, number_for_display, name }) => {
        const label = name || number_for_display || number
        return { value: number, label, shortLabel: truncate(label), detail: number_for_display || number }
      }),
    [data],
  )
  return (
    <MultiSelectFilter
      label={t('reportingFilters.number')}
      placeholder={t('phoneNumberMultiDropdown.allNumbers')}
      formatSummary={count => t('phoneNumberMultiDropdown.numbersSelected', { count })}
      // Stays true during a refetch.
      hasFailed={!data && errorUpdateCount > 0}
      onRetry={() => void refetch()}
      {...{ options, selected, onChange }}
    />
  )
}

function truncate(label: string): string {
  return label.length > MAX_CHIP_LENGTH ? `${label.slice(0, MAX_CHIP_LENGTH)}...` : label
}
