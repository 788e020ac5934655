// Records that somebody looks for by typing: the service finds them, a few at a time.
import { type QueryKey, useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useDebouncedCallback } from '@/core/page/debounce'
import type { Page } from '@/core/service/paging'

const PAUSE_MS = 300

interface RecordSearchOptions<Entry> {
  /** The question for a search, and for everything without one; the search belongs into its key. */
  ask: (search: string | undefined) => {
    queryKey: QueryKey
    queryFn: (context: { signal: AbortSignal }) => Promise<Page<Entry>>
  }
  isEnabled?: boolean
}

export interface RecordSearch<Entry> {
  /** What was found for `search`, once it is known. */
  found: Entry[] | undefined
  search: string
  hasFailed: boolean
  /** Asks once the typing pauses. */
  find: (search: string) => void
}

export function useRecordSearch<Entry>({
  ask,
  isEnabled = true,
}: RecordSearchOptions<Entry>): RecordSearch<Entry> {
  const [search, setSearch] = useState('')
  const find = useDebouncedCallback(setSearch, PAUSE_MS)
  const { data, isError } = useQuery({ ...ask(search || undefined), enabled: isEnabled })
  return { found: data?.results, search, hasFailed: isError, find }
}
