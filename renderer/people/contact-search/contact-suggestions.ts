// Finds the contacts that match the text in a recipient field.
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import type { ContactSourceKind } from '@/core/formats/contact-sources'
import { useDebounce } from '@/core/page/debounce'
import type { Contact, ContactSource } from '@/core/service/contacts'
import { useUserSession } from '@/core/session/use-user-session'
import { getInfiniteListProps } from '@/ui/list/infinite-list-props'
import { type ContactNumber, getContactDetails } from '../contacts/contact-details'
import { contactSourcesQuery, contactSuggestionsQuery } from '../contacts/contact-queries'

const PAUSE_MS = 300

export interface ContactSuggestion {
  key: string
  name: string
  /** Missing if the contact has no number. */
  number: ContactNumber | undefined
}

/**
 * Returns the contacts that match `wanted`. The search starts when the user stops typing, and there are no
 * suggestions until its response arrives.
 */
export function useContactSuggestions(wanted: string, leftOut: readonly ContactSourceKind[]) {
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  const [search, setSearch] = useState(wanted)
  useDebounce(() => setSearch(wanted), PAUSE_MS, [wanted])

  const { data: sources, isLoadingError: isSourceMissing } = useQuery({
    ...contactSourcesQuery(pbxId),
    enabled: pbxId !== 0,
  })
  const sourceIds = leftOut.length > 0 ? findOthers(sources, leftOut) : undefined
  const contacts = useInfiniteQuery({
    ...contactSuggestionsQuery(pbxId, search, sourceIds),
    enabled: pbxId !== 0 && sourceIds?.length !== 0,
  })
  const found = search === wanted ? contacts.data : undefined
  return {
    suggestions: useMemo(() => buildSuggestions(found ?? [], sources ?? []), [found, sources]),
    isLoading: contacts.isFetching,
    /** Whether the search failed, so that matching contacts may exist. */
    hasFailed: search === wanted && (contacts.isLoadingError || (leftOut.length > 0 && isSourceMissing)),
    hasMore: contacts.hasNextPage,
    fetchMore: getInfiniteListProps(contacts).onEndReached,
    /** Repeats a failed search. Does nothing otherwise. */
    askAgain: () => {
      if (contacts.isError && !contacts.isFetching) void contacts.refetch()
    },
  }
}

/**
 * Returns the IDs of all other sources. Empty until the sources have loaded, so that no contact from an excluded
 * source is suggested.
 */
function findOthers(sources: readonly ContactSource[] = [], leftOut: readonly ContactSourceKind[]): number[] {
  return sources.filter(({ source }) => !leftOut.includes(source)).map(({ id }) => id)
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
    const firstWith = ({ number }: ContactNumber) => primaryFirst.find(entry => entry.number === number)
    return primaryFirst
      .filter(entry => entry === firstWith(entry))
      .map(number => ({ key: `${id} ${number.number}`, name, number }))
  })
}
