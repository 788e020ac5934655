import { useState } from 'react'
import { queryClient } from '@/core/cache/query-client'
import { useDebouncedCallback } from '@/core/page/debounce'
import { SearchValue } from './search-value'

const SETTLE_MS = 300

const KEPT = 'searches'
// The searches are stored until the user signs out, which clears the cache.
queryClient.setQueryDefaults([KEPT], { gcTime: Number.POSITIVE_INFINITY })

interface SettledSearchOptions {
  /** How long the user must stop typing before `search` changes. */
  delayMs?: number
  /** Stores the search under this name and PBX, so that it is still there when the user returns to the list. */
  cacheKey?: readonly [name: string, pbxId: number]
}

/** Returns `field`, the props of a `SearchInput`, and `search`, its text once the user has stopped typing. */
export function useDebouncedSearch({ delayMs = SETTLE_MS, cacheKey }: SettledSearchOptions = {}) {
  const key = cacheKey && [KEPT, ...cacheKey]
  const [typed, setTyped] = useState(
    () => (key && queryClient.getQueryData<SearchValue>(key)) ?? SearchValue.empty,
  )
  const [search, setSearch] = useState(typed.value)
  const settle = useDebouncedCallback(setSearch, delayMs)
  const onChange = (next: SearchValue) => {
    setTyped(next)
    if (key) queryClient.setQueryData(key, next)
    settle(next.value)
  }
  return { search, field: { value: typed.label, onChange } }
}
