// Queries and changes of snippets (reusable texts). A snippet is shared by all users of a PBX, or personal.
import { queryOptions } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import {
  addOrReplaceInCachedLists,
  createInfiniteListQuery,
  removeFromCachedLists,
} from '@/core/cache/paged-list'
import { queryClient, waitForPendingQueries } from '@/core/cache/query-client'
import { getChangedFields } from '@/core/formats/deep-equal'
import { createRecordOnce } from '@/core/http/create-once'
import { matchesSentValues, sendChangeAndRetryIfLost } from '@/core/http/retry-lost-request'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { Snippet, SnippetChangeResponse, SnippetRequestBody } from '@/core/service/messaging'
import { getApiFamilies } from '@/core/session/use-api'

const SNIPPETS_KEY_PREFIX = ['snippets']
const SNIPPET_LISTS_KEY_PREFIX = [...SNIPPETS_KEY_PREFIX, 'lists']

const snippetListQueryKey = (pbxId: number | null) => [...SNIPPET_LISTS_KEY_PREFIX, pbxId]

/** Creates the query for the snippets of a PBX, or for the user's personal ones if `pbxId` is null. */
export function infiniteSnippetListQuery(pbxId: number | null) {
  return createInfiniteListQuery<Snippet>({
    queryKey: snippetListQueryKey(pbxId),
    fetchPage: async (offset, signal) =>
      unwrapResponse(await getApiFamilies().messaging.getSnippets({ pbxId, offset }, { signal })),
  })
}

/** Creates the query for a search in the personal snippets and those of all PBXs of the user. */
export function snippetSearchQuery(search: string) {
  return queryOptions({
    queryKey: [...SNIPPETS_KEY_PREFIX, { search }],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().messaging.searchSnippets(search, { signal })).results,
    retry: false,
    // A colleague or another tab may have just changed a snippet.
    staleTime: 0,
  })
}

interface EditableSnippet {
  /** The name without the leading "#". */
  name: string
  body: string
  /** Null for a personal snippet. */
  pbxId: number | null
}

/** A new or existing snippet with the user's unsaved changes. */
export interface SnippetDraft extends EditableSnippet {
  /** Undefined for a new snippet. */
  id?: number | undefined
  /** The snippet as it was when the user started to edit it. */
  original?: EditableSnippet | undefined
}

export function toEditableSnippet({ name, body, pbx }: Snippet): EditableSnippet {
  return { name: name.replace(/^#/, ''), body, pbxId: pbx?.id ?? null }
}

export async function saveSnippet({ id, original, ...draft }: SnippetDraft): Promise<void> {
  const { name, body, pbxId } = id && original ? await mergeWithStoredSnippet(id, original, draft) : draft
  const change = { name: `#${name}`, body, pbx_id: pbxId, message_group_id: null }
  const snippet = id ? await updateSnippet(id, change) : await createSnippet(change)
  const pbx_id = snippet.pbx?.id ?? null
  await waitForPendingQueries(SNIPPETS_KEY_PREFIX)
  for (const [listKey] of queryClient.getQueriesData({ queryKey: SNIPPET_LISTS_KEY_PREFIX })) {
    if (listKey.at(-1) !== pbx_id) removeFromCachedLists(listKey, snippet.id)
  }
  // A refetch may not include the position of a moved snippet.
  addOrReplaceInCachedLists(snippetListQueryKey(pbx_id), snippet, () => true)
  invalidateSnippets()
}

async function updateSnippet(id: number, change: SnippetRequestBody): Promise<Snippet> {
  const { searchSnippets, updateSnippet: update } = getApiFamilies().messaging
  const saved = await sendChangeAndRetryIfLost(
    () => update(id, change),
    async () => {
      const { results } = unwrapResponse(await searchSnippets(change.name))
      return results
        .map(({ pbx, ...snippet }): SnippetChangeResponse => ({ ...snippet, pbx_id: pbx?.id ?? null }))
        .find(snippet => snippet.id === id && matchesSentValues(snippet, change))
    },
  )
  return toSnippet(unwrapResponse(saved))
}

function createSnippet(snippet: SnippetRequestBody): Promise<Snippet> {
  const { postSnippet, searchSnippets } = getApiFamilies().messaging
  return createRecordOnce({
    key: ['snippet', snippet],
    create: async () => toSnippet(unwrapResponse(await postSnippet(snippet))),
    findEqual: async () => {
      const { results } = unwrapResponse(await searchSnippets(snippet.name))
      return results.filter(
        ({ name, body, pbx }) =>
          name === snippet.name && body === snippet.body && (pbx?.id ?? null) === snippet.pbx_id,
      )
    },
  })
}

function toSnippet({ pbx_id, ...snippet }: SnippetChangeResponse): Snippet {
  return { ...snippet, pbx: pbx_id === null ? null : { id: pbx_id } }
}

/** Merges the user's changes with the current snippet, because an update replaces all fields on the service. */
async function mergeWithStoredSnippet(
  id: number,
  original: EditableSnippet,
  draft: EditableSnippet,
): Promise<EditableSnippet> {
  const { results } = unwrapResponse(await getApiFamilies().messaging.searchSnippets(''))
  const found = results.find(snippet => snippet.id === id)
  if (!found) return draft
  return { ...toEditableSnippet(found), ...getChangedFields(original, draft) }
}

/** Deletes a snippet. It disappears from the lists immediately, and reappears if the request fails. */
export async function deleteSnippet(id: number): Promise<void> {
  const restoreSnippet = removeFromCachedLists(SNIPPET_LISTS_KEY_PREFIX, id)
  const response = await getApiFamilies().messaging.deleteSnippet(id)
  // If another user has already deleted the snippet, the deletion counts as successful.
  const isRejected = !response.ok && !isNotFoundError(response)
  if (isRejected) restoreSnippet()
  invalidateSnippets()
  if (isRejected) throw response
}

function invalidateSnippets(): void {
  void queryClient.invalidateQueries({ queryKey: SNIPPETS_KEY_PREFIX })
}
