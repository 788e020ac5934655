import { useState } from 'react'
import { useDebouncedCallback } from '@/core/page/debounce'

const PAUSE_MS = 300

/** Returns a search text that changes once the user stops typing. `forget` clears it when the list closes. */
export function useDropdownSearch() {
  const [search, setSearch] = useState('')
  const find = useDebouncedCallback((text: string) => setSearch(text.trim()), PAUSE_MS)
  return {
    search,
    find,
    forget: () => {
      // Replaces a search that is still delayed.
      find('')
      setSearch('')
    },
  }
}
