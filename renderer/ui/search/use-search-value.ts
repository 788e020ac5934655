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
  /** Fields with the same key share their search, even if one mounts after the other has unmounted. */
  shareKey?: string | undefined
}

export function useSearchValue({ shareKey }: SearchValueOptions = {}) {
  const [searchValue, setSearchValue] = useAtom(
    useMemo(() => (shareKey ? getSharedSearch(shareKey) : createSearchAtom()), [shareKey]),
  )
  /** Stores a text, or the result of a function of the current text. With `format`, phone numbers are formatted. */
  const setInputString = (input: string | ((label: string) => string), format = true): SearchValue => {
    const text = typeof input === 'function' ? input(searchValue.label) : input
    const { clean, formatted } = format ? getFormattedInput(text) : { clean: text, formatted: text }
    const next = SearchValue.fromValueAndLabel(clean, formatted)
    setSearchValue(next)
    return next
  }
  return { searchValue, setInputString, getFormattedInput }
}
