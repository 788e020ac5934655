import { useState } from 'react'
import { queryClient } from '@/core/cache/query-client'
import { useDebouncedCallback } from '@/core/page/debounce'
import { SearchValue } from './search-value'

const DEFAULT_DELAY_MS = 300

const SEARCHES_KEY = 'searches'
// The searches are stored until the user signs out, which clears the cache.
queryClient.setQueryDefaults([SEARCHES_KEY], { gcTime: Number.POSITIVE_INFINITY })

interface DebouncedSearchOptions {
  /** How long the user must stop typing before `search` changes. */
  delayMs?: number
  /** Stores the search under this name and PBX, so that it is still there when the user returns to the list. */
  cacheKey?: readonly [name: string, pbxId: number]
}

/** Returns `field`, the props of a `SearchInput`, and `search`, its text once the user has stopped typing. */
export function useDebouncedSearch({ delayMs = DEFAULT_DELAY_MS, cacheKey }: DebouncedSearchOptions = {}) {
  const queryKey = cacheKey && [SEARCHES_KEY, ...cacheKey]
  const [typed, setTyped] = useState(
    () => (queryKey && queryClient.getQueryData<SearchValue>(queryKey)) ?? SearchValue.empty,
  )
  const [search, setSearch] = useState(typed.value)
  const updateSearch = useDebouncedCallback(setSearch, delayMs)
  const onChange = (next: SearchValue) => {
    setTyped(next)
    if (queryKey) queryClient.setQueryData(queryKey, next)
    updateSearch(next.value)
  }
  return { search, field: { value: typed.label, onChange } }
}
