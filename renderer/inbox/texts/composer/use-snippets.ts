import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { type RefObject, useEffect, useState } from 'react'
import { useNavigate } from 'react-router'
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { normalizeForSearch } from '@/core/formats/text'
import { useDebouncedCallback } from '@/core/page/debounce'
import { snippetSearchQuery } from '@/core/records/snippets'
import { useUserSession } from '@/core/session/use-user-session'
import {
  createSnippetSearchAtEnd,
  getUpdatedSnippetSearch,
  type InlineSnippetSearchState,
  replaceSearchWithSnippet,
} from './inline-snippet-search'

const SEARCH_DELAY_MS = 500

interface SnippetOptions {
  text: string
  onChange: (text: string) => void
  field: RefObject<HTMLTextAreaElement | null>
  /** Called with the written text before the settings of the snippets open. */
  onLeave: ((text: string) => void) | undefined
}

/** Searches for snippets when the user types a "#". */
export function useSnippets({ text, onChange, field, onLeave }: SnippetOptions) {
  const navigate = useNavigate()
  const pbxId = useUserSession(session => session.pbxId)
  const [inlineSearch, setInlineSearch] = useState<InlineSnippetSearchState>()
  const isOpen = inlineSearch !== undefined
  const [search, setSearch] = useState('')
  const updateSearch = useDebouncedCallback(setSearch, SEARCH_DELAY_MS)
  const typed = inlineSearch?.typed ?? ''
  useEffect(() => updateSearch(typed), [typed, updateSearch])
  const { data, isError, isPlaceholderData } = useQuery({
    ...snippetSearchQuery(search),
    // The earlier snippets are shown until the response arrives.
    placeholderData: keepPreviousData,
    enabled: isOpen,
  })
  // The snippets found for the first letters include those for all typed letters.
  const isLoading = !isError && (!data || isPlaceholderData || !typed.startsWith(search))
  const snippets = (data ?? []).filter(({ pbx }) => !pbx || pbx.id === pbxId)
  // The service also finds snippets whose body contains the typed word. They are not preselected, so that Enter doesn't
  // replace a text such as "room #12".
  const matchIndex = snippets.findIndex(({ name }) =>
    normalizeForSearch(name.replace(/^#/, '')).startsWith(normalizeForSearch(typed)),
  )

  const isShown = isOpen && (snippets.length > 0 || isError)
  // Users also write a "#" that starts no snippet, such as "Suite #200, second floor".
  const canMatch = matchIndex >= 0 || !/\s/.test(typed)
  if (isOpen && !canMatch && !isLoading) setInlineSearch(undefined)

  const changeInlineSearch = (next: InlineSnippetSearchState | undefined) => {
    if (!isOpen && next) setSearch('')
    setInlineSearch(next)
  }
  return {
    isOpen,
    isShown,
    /** Whether the search handles the keys, so that Enter doesn't send the text. */
    handlesKeys: canMatch && (isShown || (isOpen && isLoading)),
    isError,
    snippets,
    /** The index of the first snippet whose name begins with the typed word, or -1. */
    matchIndex,

    /** Handles a change of the text by the user. */
    handleTextChange(next: string, caret: number) {
      changeInlineSearch(getUpdatedSnippetSearch(inlineSearch, text, next, caret))
    },
    toggle() {
      field.current?.focus()
      if (isOpen) return setInlineSearch(undefined)
      const started = createSnippetSearchAtEnd(text)
      onChange(started.text)
      changeInlineSearch(started.inlineSearch)
    },
    selectSnippet(index: number) {
      const snippet = snippets[index]
      if (!inlineSearch || !snippet) return
      onChange(replaceSearchWithSnippet(text, inlineSearch, snippet.body))
      setInlineSearch(undefined)
      field.current?.focus()
      const { id, name, scope } = snippet
      telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.SnippetSelected, {
        id,
        name,
        scope,
      })
    },
    close() {
      setInlineSearch(undefined)
    },
    openSettings() {
      const textWithoutSearch = inlineSearch ? replaceSearchWithSnippet(text, inlineSearch) : text
      onChange(textWithoutSearch)
      onLeave?.(textWithoutSearch)
      navigate('/settings/snippets')
    },
  }
}
