// A search for records on the service while the user types.
import { type QueryKey, useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useDebouncedCallback } from '@/core/page/debounce'
import type { Page } from '@/core/service/pagination'

const TYPING_PAUSE_MS = 300

interface RecordSearchOptions<Entry> {
  /** Creates the query for a search, or for all records if undefined. Its key must contain the search. */
  createQuery: (search: string | undefined) => {
    queryKey: QueryKey
    queryFn: (context: { signal: AbortSignal }) => Promise<Page<Entry>>
  }
  isEnabled?: boolean
}

export interface RecordSearchState<Entry> {
  /** The results for `search`. Undefined until they have loaded. */
  found: Entry[] | undefined
  search: string
  hasFailed: boolean
  /** Searches after the user pauses typing. */
  find: (search: string) => void
}

export function useServerSideRecordSearch<Entry>({
  createQuery,
  isEnabled = true,
}: RecordSearchOptions<Entry>): RecordSearchState<Entry> {
  const [search, setSearch] = useState('')
  const find = useDebouncedCallback(setSearch, TYPING_PAUSE_MS)
  const { data, isError } = useQuery({ ...createQuery(search || undefined), enabled: isEnabled })
  return { found: data?.results, search, hasFailed: isError, find }
}
