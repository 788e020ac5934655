// Finds the contacts that match the text in a recipient field.
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import type { ContactSourceKind } from '@/core/formats/contact-sources'
import { useDebounce } from '@/core/page/debounce'
import type { Contact, ContactSource } from '@/core/service/contacts'
import { useUserSession } from '@/core/session/use-user-session'
import { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { type ContactNumber, getContactDetails } from '../contacts/contact-details'
import { contactSourcesQuery, infiniteContactSuggestionsQuery } from '../contacts/contact-queries'

const SEARCH_DELAY_MS = 300

export interface ContactSuggestion {
  key: string
  name: string
  /** Missing if the contact has no number. */
  number: ContactNumber | undefined
}

/**
 * Returns the contacts that match `searchText`. The search starts when the user stops typing, and there are no
 * suggestions until its response arrives.
 */
export function useContactSuggestions(searchText: string, excludedKinds: readonly ContactSourceKind[]) {
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  const [search, setSearch] = useState(searchText)
  useDebounce(() => setSearch(searchText), SEARCH_DELAY_MS, [searchText])

  const { data: sources, isLoadingError: hasSourceError } = useQuery({
    ...contactSourcesQuery(pbxId),
    enabled: pbxId !== 0,
  })
  const sourceIds = excludedKinds.length > 0 ? getOtherSourceIds(sources, excludedKinds) : undefined
  const contacts = useInfiniteQuery({
    ...infiniteContactSuggestionsQuery(pbxId, search, sourceIds),
    enabled: pbxId !== 0 && sourceIds?.length !== 0,
  })
  const matches = search === searchText ? contacts.data : undefined
  return {
    suggestions: useMemo(() => buildSuggestions(matches ?? [], sources ?? []), [matches, sources]),
    isLoading: contacts.isFetching,
    /** Whether the search failed, so that matching contacts may exist. */
    hasFailed:
      search === searchText && (contacts.isLoadingError || (excludedKinds.length > 0 && hasSourceError)),
    hasMore: contacts.hasNextPage,
    fetchMore: getInfiniteListProps(contacts).onEndReached,
    /** Repeats a failed search. Does nothing otherwise. */
    retryFailedSearch: () => {
      if (contacts.isError && !contacts.isFetching) void contacts.refetch()
    },
  }
}

/**
 * Returns the IDs of all other sources. Empty until the sources have loaded, so that no contact from an excluded
 * source is suggested.
 */
function getOtherSourceIds(
  sources: readonly ContactSource[] = [],
  excludedKinds: readonly ContactSourceKind[],
): number[] {
  return sources.filter(({ source }) => !excludedKinds.includes(source)).map(({ id }) => id)
}

/** Creates a suggestion for each number of each contact, with the primary number first. */
function buildSuggestions(
  contacts: readonly Contact[],
  sources: readonly ContactSource[],
): ContactSuggestion[] {
  return contacts.flatMap((contact): ContactSuggestion[] => {
    const { id, name, numbers } = getContactDetails(contact, sources)
    if (numbers.length === 0) return [{ key: String(id), name, number: undefined }]
    const primaryFirst = numbers.toSorted((one, other) => Number(other.isPrimary) - Number(one.isPrimary))
    const findFirstEntry = ({ number }: ContactNumber) => primaryFirst.find(entry => entry.number === number)
    return primaryFirst
      .filter(entry => entry === findFirstEntry(entry))
      .map(number => ({ key: `${id} ${number.number}`, name, number }))
  })
}
