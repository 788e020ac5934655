import { useState } from 'react'
import { useDebouncedCallback } from '@/core/page/debounce'

const DEBOUNCE_MS = 300

/** Returns a search text that changes once the user stops typing. `clearSearch` clears it when the list closes. */
export function useDropdownSearchText() {
  const [search, setSearch] = useState('')
  const changeSearch = useDebouncedCallback((text: string) => setSearch(text.trim()), DEBOUNCE_MS)
  return {
    search,
    changeSearch,
    clearSearch: () => {
      // Replaces a search that is still delayed.
      changeSearch('')
      setSearch('')
    },
  }
}
