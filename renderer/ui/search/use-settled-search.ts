import { useState } from 'react'
import { queryClient } from '@/core/cache/query-client'
import { useDebouncedCallback } from '@/core/page/debounce'
import { SearchValue } from './search-value'

const SETTLE_MS = 300

const KEPT = 'searches'
// Like everything else in the cache, until the user signs out.
queryClient.setQueryDefaults([KEPT], { gcTime: Number.POSITIVE_INFINITY })

interface SettledSearchOptions {
  /** How long a pause is. */
  settleMs?: number
  /** Under a name and the PBX's id the search waits for whoever comes back to the list. */
  keptAs?: readonly [name: string, pbxId: number]
}

/** For a search field over a list: `field` goes to its `SearchInput`, and `search` follows once the user pauses. */
export function useSettledSearch({ settleMs = SETTLE_MS, keptAs }: SettledSearchOptions = {}) {
  const key = keptAs && [KEPT, ...keptAs]
  const [typed, setTyped] = useState(
    () => (key && queryClient.getQueryData<SearchValue>(key)) ?? SearchValue.empty,
  )
  const [search, setSearch] = useState(typed.value)
  const settle = useDebouncedCallback(setSearch, settleMs)
  const onChange = (next: SearchValue) => {
    setTyped(next)
    if (key) queryClient.setQueryData(key, next)
    settle(next.value)
  }
  return { search, field: { value: typed.label, onChange } }
}
