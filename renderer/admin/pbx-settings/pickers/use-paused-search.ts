import { useState } from 'react'
import { useDebouncedCallback } from '@/core/page/debounce'

const PAUSE_MS = 300

/** What is searched for once the typing pauses; closing the list forgets it. */
export function usePausedSearch() {
  const [search, setSearch] = useState('')
  const find = useDebouncedCallback((text: string) => setSearch(text.trim()), PAUSE_MS)
  return {
    search,
    find,
    forget: () => {
      // What was typed last may still wait.
      find('')
      setSearch('')
    },
  }
}
