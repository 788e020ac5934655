import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useDebouncedCallback } from '@/core/page/debounce'
import { SearchInput } from '@/ui/search/search-input'
import { getFormattedInput, SearchValue } from '@/ui/search/search-value'

const DEBOUNCE_MS = 500

interface SearchFieldProps {
  /** The search in the URL. */
  search: string
  onSearch: (search: string) => void
}

/** Updates the URL after a pause in typing, and updates the field when the URL changes for another reason. */
export function CallSearchField({ search, onSearch }: SearchFieldProps) {
  const { t } = useTranslation()
  const [typed, setTyped] = useState(() => toSearchValue(search))
  const [previousSearch, setPreviousSearch] = useState(search)
  const [submittedSearch, setSubmittedSearch] = useState(search)
  if (search !== previousSearch) {
    setPreviousSearch(search)
    // A change that came from this field must not overwrite what was typed since.
    if (search !== submittedSearch) {
      setSubmittedSearch(search)
      setTyped(toSearchValue(search))
    }
  }
  const submitLater = useDebouncedCallback(() => {
    if (typed.value === submittedSearch) return
    setSubmittedSearch(typed.value)
    onSearch(typed.value)
  }, DEBOUNCE_MS)
  return (
    <SearchInput
      inputLabel={t('calls.searchLabel')}
      placeholder={t('form.placeholder.searchNameOrNumber')}
      value={typed.label}
      onChange={next => {
        setTyped(next)
        submitLater()
      }}
    />
  )
}

function toSearchValue(search: string): SearchValue {
  return SearchValue.fromValueAndLabel(search, getFormattedInput(search).formatted)
}
