// Queries for the extensions of a PBX, which several features use.
import { queryOptions, useInfiniteQuery, useQueries, useQuery } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import { createInfiniteListQuery } from '@/core/cache/paged-list'
import { type QueryOptionOverrides, queryClient } from '@/core/cache/query-client'
import { CONTACTS_KEY_PREFIX, EXTENSIONS_KEY_PREFIX, LINES_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { ExtensionType } from '@/core/service/extension-records'
import { type Extension, type ExtensionsQueryParams, toExtensionType } from '@/core/service/extensions'
import { fetchAllListPages, type Page } from '@/core/service/pagination'
import { getApiFamilies, useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'

const PAGE_SIZE = 100
const MAX_LINES = 999
/** A larger limit fetches the whole list, with several requests. */
const MAX_PAGE_SIZE = 500
const FILTERED_PAGE_SIZE = 250
const UNFILTERED_PAGE_SIZE = 1000
/** The service takes longer than usual to list thousands of extensions. */
const LIST_TIMEOUT_MS = 60_000
const MAX_FAX_MACHINES = 500
/** The values of `type` that the service uses for virtual fax machines. */
const FAX_MACHINE_TYPES = [ExtensionType.VirtualFax, 'virtual-fax', 'virtual_fax']
/** The type of system extensions, such as the number for listening to voicemail. */
const SYSTEM_TYPE = 'ExtensionSystem'
const LINES_CACHE_TIME_MS = 15 * 60_000
const NO_EXTENSIONS: Page<Extension> = { count: 0, next: null, previous: null, results: [] }

/** Returns the start of the query keys of all extensions of a PBX. */
export const getExtensionsKeyPrefix = (pbxId: number) => [...EXTENSIONS_KEY_PREFIX, pbxId]

/** Returns the start of the query keys of all contacts of a PBX, which include its lines. */
export const getContactsKeyPrefix = (pbxId: number) => [...CONTACTS_KEY_PREFIX, pbxId]

/** Creates the query for a page of extensions, for administrators. A `limit` above 500 fetches the whole list. */
export function paginatedExtensionsQuery(pbxId: number, query: Omit<ExtensionsQueryParams, 'pbx_id'>) {
  return {
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'list', query],
    queryFn: async ({ signal }: { signal: AbortSignal }): Promise<Page<Extension>> => {
      const fullQuery = { pbx_id: pbxId, ...query }
      if (query.limit && query.limit > MAX_PAGE_SIZE) {
        const results = await fetchAllExtensions(fullQuery, FILTERED_PAGE_SIZE, signal)
        return { count: results.length, next: null, previous: null, results }
      }
      return unwrapResponse(await getApiFamilies().extensions.getExtensions(fullQuery, { signal }))
    },
  }
}

/**
 * Creates the query for all extensions of a PBX, sorted by name and including inactive ones. Used to select an
 * extension and to find unused numbers.
 */
export function allExtensionsQuery(pbxId: number, type?: ExtensionType) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'all', type],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, type, ordering: 'name' }
      const results = await fetchAllExtensions(
        query,
        type ? FILTERED_PAGE_SIZE : UNFILTERED_PAGE_SIZE,
        signal,
      )
      return results.filter(({ type: extensionType }) => extensionType !== SYSTEM_TYPE)
    },
  })
}

function fetchAllExtensions(
  query: ExtensionsQueryParams,
  limit: number,
  signal: AbortSignal,
): Promise<Extension[]> {
  const options = { signal, timeout: LIST_TIMEOUT_MS }
  return fetchAllListPages(async offset =>
    unwrapResponse(await getApiFamilies().extensions.getExtensions({ ...query, limit, offset }, options)),
  )
}

/** Creates the query for the virtual fax machines of a PBX. Searches the extensions if the list is empty or fails. */
export function virtualFaxMachinesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'virtualFaxMachines'],
    queryFn: async ({ signal }) => {
      const { getVirtualFaxMachines, getExtensions } = getApiFamilies().extensions
      const response = await getVirtualFaxMachines(pbxId, {}, { signal })
      if (response.ok && response.data.results.length > 0) {
        return fetchAllListPages(async offset =>
          offset === 0
            ? response.data
            : unwrapResponse(await getVirtualFaxMachines(pbxId, { offset }, { signal })),
        )
      }
      for (const type of FAX_MACHINE_TYPES) {
        const query = { pbx_id: pbxId, type, limit: MAX_FAX_MACHINES }
        const extensions = await getExtensions(query, { signal })
        if (extensions.ok && extensions.data.results.length > 0) return extensions.data.results
      }
      return unwrapResponse(response).results
    },
  })
}

/** Creates the query for an extension with all fields of its form. */
export function extensionQuery(pbxId: number, extensionId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'details', extensionId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().extensions.getExtension(extensionId, { signal })),
  })
}

/**
 * Returns which of the extensions were deleted. Those that the list lacks are requested: the list may be older than the
 * record that refers to them, and doesn't contain system extensions.
 */
export function useDeletedExtensionIds(pbxId: number, ids: readonly number[]): ReadonlySet<number> {
  const { data: extensions } = useQuery(allExtensionsQuery(pbxId))
  const unlistedIds = extensions ? findUnlistedIds(extensions, ids) : []
  const results = useQueries({ queries: unlistedIds.map(id => extensionQuery(pbxId, id)) })
  return new Set(unlistedIds.filter((_, index) => isNotFoundError(results[index]?.error)))
}

/** Resolves to the ids of the given extensions that the service no longer has. Failed requests are ignored. */
export async function fetchDeletedExtensionIds(
  pbxId: number,
  ids: readonly number[],
): Promise<ReadonlySet<number>> {
  if (ids.length === 0) return new Set()
  const fresh = { staleTime: 0, retry: false }
  const list = queryClient.fetchQuery({ ...allExtensionsQuery(pbxId), ...fresh })
  const extensions = await list.catch(() => undefined)
  if (!extensions) return new Set()
  const checks = findUnlistedIds(extensions, ids).map(async id => {
    const request = queryClient.fetchQuery({ ...extensionQuery(pbxId, id), ...fresh })
    return request.then(
      () => [],
      (failure: unknown) => (isNotFoundError(failure) ? [id] : []),
    )
  })
  return new Set((await Promise.all(checks)).flat())
}

function findUnlistedIds(extensions: readonly Extension[], ids: readonly number[]): number[] {
  const listedIds = new Set(extensions.map(({ id }) => id))
  return [...new Set(ids)].filter(id => !listedIds.has(id))
}

/** Removes a deleted extension from the cached pages of `paginatedExtensionsQuery`. */
export function removeCachedExtension(pbxId: number, extensionId: number): void {
  queryClient.setQueriesData<Page<Extension>>(
    { queryKey: [...getExtensionsKeyPrefix(pbxId), 'list'] },
    page => {
      const results = page?.results.filter(({ id }) => id !== extensionId)
      if (!page || !results || results.length === page.results.length) return page
      return { ...page, results, count: Math.max(0, page.count - 1) }
    },
  )
}

export function isInactiveExtension({ active, is_active }: Pick<Extension, 'active' | 'is_active'>): boolean {
  return [active, is_active].some(value => value === false || value === 0)
}

interface InfiniteExtensionsOptions {
  /** `Line`, `DialPlan` etc. Defaults to all types. */
  type?: string
  search?: string
  options?: QueryOptionOverrides
}

/** Returns the signed-in user's extensions on the current PBX as an infinite query. */
export function useInfiniteExtensions({ type = '', search, options }: InfiniteExtensionsOptions = {}) {
  const { extensions } = useApi()
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  return useInfiniteQuery({
    ...createInfiniteListQuery({
      queryKey: [...getExtensionsKeyPrefix(pbxId), `type-${type}`, search],
      fetchPage: async (offset, signal) => {
        if (pbxId === 0) return NO_EXTENSIONS
        const filter = { type: type ? toExtensionType(type) : undefined, search }
        return unwrapResponse(
          await extensions.listLegacy({ pbx_id: pbxId, offset, limit: PAGE_SIZE, ...filter }, { signal }),
        )
      },
    }),
    ...options,
  })
}

function linesQuery(pbxId: number) {
  return queryOptions({
    queryKey: linesQueryKey(pbxId),
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, type: 'ExtensionLine', limit: MAX_LINES }
      return unwrapResponse(await getApiFamilies().extensions.getAllExtensions(query, { signal }))
    },
    gcTime: LINES_CACHE_TIME_MS,
    retry: false,
  })
}

/** Returns the query for the lines of all users of a PBX. */
export function usePbxLineExtensions({ pbxId, options }: { pbxId: number; options?: QueryOptionOverrides }) {
  return useQuery({ ...linesQuery(pbxId), ...options, retry: false })
}

/** Finds a line of a PBX by its uuid, first in the cache, then on the service. */
export async function findOrFetchPbxLine(pbxId: number, uuid: string): Promise<Extension | undefined> {
  const hasUuid = (line: Extension) => line.uuid === uuid
  const cachedLine = getCachedPbxLines(pbxId).find(hasUuid)
  if (cachedLine) return cachedLine
  const { results } = await queryClient.fetchQuery({ ...linesQuery(pbxId), staleTime: 0 })
  return results.find(hasUuid)
}

/** Returns the cached lines of a PBX, or an empty list if no component has loaded them. */
export function getCachedPbxLines(pbxId: number): Extension[] {
  return queryClient.getQueryData<Page<Extension>>(linesQueryKey(pbxId))?.results ?? []
}

function linesQueryKey(pbxId: number): unknown[] {
  return [...LINES_KEY_PREFIX, pbxId]
}
