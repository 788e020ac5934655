// Queries for the contacts of a PBX and their sources.
import { queryOptions } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import {
  createInfiniteListQuery,
  findInCachedLists,
  removeFromCachedLists,
  replaceInCachedLists,
} from '@/core/cache/paged-list'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getContactsKeyPrefix } from '@/core/records/extensions'
import { assertContainerBelongsToPbx } from '@/core/records/pbx-records'
import type { Contact, ContactRoutes } from '@/core/service/contacts'
import { getApiFamilies } from '@/core/session/use-api'

const PAGE_SIZE = 100
const SUGGESTIONS_PAGE_SIZE = 25
const ORDERING_BY_NAME = 'given_name,family_name'
const MAX_SOURCES = 999
const SOURCES_STALE_TIME_MS = 10 * 60_000

interface ContactSearch {
  search?: string
  /** Defaults to all sources. */
  sourceId?: number | undefined
}

const getContactListsKeyPrefix = (pbxId: number) => [...getContactsKeyPrefix(pbxId), 'lists']

export function contactSourcesQuery(pbxId: number) {
  return queryOptions({
    queryKey: ['contactSources', pbxId],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, offset: 0, limit: MAX_SOURCES }
      return unwrapResponse(await getApiFamilies().contacts.getContactSources(query, { signal })).results
    },
    staleTime: SOURCES_STALE_TIME_MS,
  })
}

/** Creates the query for the contact list, in pages and sorted by name. */
export function infiniteContactListQuery(pbxId: number, { search, sourceId }: ContactSearch = {}) {
  return {
    ...createInfiniteListQuery({
      queryKey: [...getContactListsKeyPrefix(pbxId), { search, sourceId }],
      fetchPage: (offset, signal) =>
        fetchContacts(
          {
            pbx_id: pbxId,
            contact_source_ids: sourceId === undefined ? undefined : [sourceId],
            search: search || undefined,
            offset,
            limit: PAGE_SIZE,
            ordering: ORDERING_BY_NAME,
          },
          signal,
        ),
    }),
    // Users often add a contact in the practice software and search again immediately.
    staleTime: 0,
  }
}

/**
 * Creates the query for the suggestions in a recipient field. It doesn't request an order, so that the service can put
 * the best match first. Another order for later pages would leave out contacts.
 */
export function infiniteContactSuggestionsQuery(pbxId: number, search: string, sourceIds?: number[]) {
  return createInfiniteListQuery({
    queryKey: [...getContactListsKeyPrefix(pbxId), { suggestedFor: search, sourceIds }],
    fetchPage: (offset, signal) =>
      fetchContacts(
        {
          pbx_id: pbxId,
          contact_source_ids: sourceIds,
          search: search || undefined,
          offset,
          limit: SUGGESTIONS_PAGE_SIZE,
        },
        signal,
      ),
  })
}

async function fetchContacts(query: ContactRoutes['GET /contacts/']['query'], signal: AbortSignal) {
  return unwrapResponse(await getApiFamilies().contacts.getContacts(query, { signal }))
}

/**
 * Creates the query for one contact. It starts with the data from the cached lists, and updates them with the
 * response. A contact of another PBX is treated as deleted, so `isNotFoundError` recognizes both cases.
 */
export function contactQuery(pbxId: number, contactId: number) {
  const listsQueryKey = getContactListsKeyPrefix(pbxId)
  return queryOptions({
    queryKey: [...getContactsKeyPrefix(pbxId), contactId],
    queryFn: async ({ signal }) => {
      const response = await getApiFamilies().contacts.getContact(contactId, pbxId, { signal })
      if (isNotFoundError(response)) removeFromCachedLists(listsQueryKey, contactId)
      const contact = unwrapResponse(response)
      if (!findInCachedLists(listsQueryKey, contactId)) {
        const sourceId = contact.contact_source_id
        await assertContainerBelongsToPbx(pbxId, {
          kind: 'contactSource',
          id: sourceId,
          fetchFirstRecord: () =>
            getApiFamilies().contacts.getContacts({
              pbx_id: pbxId,
              contact_source_ids: [sourceId],
              limit: 1,
            }),
        })
      }
      replaceInCachedLists(listsQueryKey, contact)
      return contact
    },
    initialData: () => findInCachedLists<Contact>(listsQueryKey, contactId),
    staleTime: 0,
  })
}
