import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useAllPhoneNumbersSingle } from '@/core/records/phone-numbers'
import { MultiSelectFilter } from './multi-select-filter'

const LONGEST_CHIP = 15

interface PhoneNumberFilterProps {
  chosen: readonly string[]
  onChange: (numbers: string[]) => void
}

export function PhoneNumberSelectFilter({ chosen, onChange }: PhoneNumberFilterProps) {
  const { t } = useTranslation()
  const { data, errorUpdateCount, refetch } = useAllPhoneNumbersSingle()
  const choices = useMemo(
    () =>
      data?.map(({ number, number_for_display, name }) => {
        const label = name || number_for_display || number
        return { value: number, label, shortLabel: shorten(label), detail: number_for_display || number }
      }),
    [data],
  )
  return (
    <MultiSelectFilter
      label={t('reportingFilters.number')}
      placeholder={t('phoneNumberMultiDropdown.allNumbers')}
      summarize={count => t('phoneNumberMultiDropdown.numbersSelected', { count })}
      // Stays true during a refetch.
      isMissing={!data && errorUpdateCount > 0}
      onAskAgain={() => void refetch()}
      {...{ choices, chosen, onChange }}
    />
  )
}

function shorten(label: string): string {
  return label.length > LONGEST_CHIP ? `${label.slice(0, LONGEST_CHIP)}...` : label
}
