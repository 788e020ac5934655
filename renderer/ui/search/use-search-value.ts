import { atom, useAtom } from 'jotai'
import { useMemo } from 'react'
import { getFormattedInput, SearchValue } from './search-value'

const createSearchAtom = () => atom<SearchValue>(SearchValue.empty)
const sharedSearches = new Map<string, ReturnType<typeof createSearchAtom>>()

function getSharedSearch(shareKey: string) {
  const search = sharedSearches.get(shareKey) ?? createSearchAtom()
  sharedSearches.set(shareKey, search)
  return search
}

interface SearchValueOptions {
  /** Fields with the same key hold the same search, also one after the other. */
  shareKey?: string | undefined
}

export function useSearchValue({ shareKey }: SearchValueOptions = {}) {
  const [searchValue, setSearchValue] = useAtom(
    useMemo(() => (shareKey ? getSharedSearch(shareKey) : createSearchAtom()), [shareKey]),
  )
  /** Takes a text, or a function of the shown one. What is not formatted is looked up as it stands. */
  const setInputString = (input: string | ((label: string) => string), format = true): SearchValue => {
    const text = typeof input === 'function' ? input(searchValue.label) : input
    const { clean, formatted } = format ? getFormattedInput(text) : { clean: text, formatted: text }
    const next = SearchValue.fromValueAndLabel(clean, formatted)
    setSearchValue(next)
    return next
  }
  return { searchValue, setInputString, getFormattedInput }
}
