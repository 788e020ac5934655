import type { RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { formatTypedSearch } from '@/ui/search/format-typed-search'
import { SearchValue } from '@/ui/search/search-value'
import { SoftphoneTextField } from './softphone-text-field'

interface PhoneSearchInputProps {
  value: string
  onChange: (value: SearchValue) => void
  inputRef: RefObject<HTMLInputElement | null>
}

export function PhoneSearchInput({ value, onChange, inputRef }: PhoneSearchInputProps) {
  const { t } = useTranslation()
  return (
    <SoftphoneTextField
      label={t('phoneSearchInput.inputLabel')}
      placeholder={t('phoneSearchInput.placeholder')}
      clearLabel={t('phoneSearchInput.clearButton')}
      value={value}
      onType={input => onChange(formatTypedSearch(input))}
      onClear={() => onChange(SearchValue.empty)}
      inputRef={inputRef}
    />
  )
}
