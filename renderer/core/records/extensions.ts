// The lines and other extensions of a PBX, as many screens list them.
import { queryOptions, useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { pagedList } from '@/core/cache/paged-list'
import { type QueryChoices, queryClient } from '@/core/cache/query-client'
import { CONTACTS_QUERY_KEY, EXTENSIONS_QUERY_KEY, LINES_QUERY_KEY } from '@/core/cache/query-keys'
import { takeAnswer } from '@/core/http/take-answer'
import { ExtensionType } from '@/core/service/extension-records'
import { type AdministratedQuery, type Extension, toExtensionType } from '@/core/service/extensions'
import { collectPages, type Page } from '@/core/service/paging'
import { getApiFamilies, useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'

const PAGE_SIZE = 100
const MOST_LINES = 999
/** Above this the whole list is meant. */
const LONGEST_PAGE = 500
const LINES_AT_ONCE = 250
const MOST_AT_ONCE = 1000
/** The service takes longer than usual to list thousands of extensions. */
const LIST_TIMEOUT_MS = 60_000
const MOST_FAX_MACHINES = 500
/** The names that the service has for the type of a virtual fax machine. */
const FAX_MACHINE_TYPES = [ExtensionType.VirtualFax, 'virtual-fax', 'virtual_fax']
/** The service's own, such as the number that leads to one's voicemail. */
const SYSTEM_TYPE = 'ExtensionSystem'
const KEPT_MS = 15 * 60_000
const NO_EXTENSIONS: Page<Extension> = { count: 0, next: null, previous: null, results: [] }

/** Everything that is known of them hangs below it. */
export const keyOfExtensions = (pbxId: number) => [...EXTENSIONS_QUERY_KEY, pbxId]

/** Everything that is known of the contacts of a PBX hangs below it. Its lines are among them. */
export const keyOfContacts = (pbxId: number) => [...CONTACTS_QUERY_KEY, pbxId]

/** A page of what administrators see; one that is longer than the service's comes in several answers. */
export function extensionsQuery(pbxId: number, query: Omit<AdministratedQuery, 'pbx_id'>) {
  return {
    queryKey: [...keyOfExtensions(pbxId), 'list', query],
    queryFn: async ({ signal }: { signal: AbortSignal }): Promise<Page<Extension>> => {
      const asked = { pbx_id: pbxId, ...query }
      if (query.limit && query.limit > LONGEST_PAGE) {
        const results = await collectExtensions(asked, LINES_AT_ONCE, signal)
        return { count: results.length, next: null, previous: null, results }
      }
      return takeAnswer(await getApiFamilies().extensions.getExtensions(asked, { signal }))
    },
  }
}

/**
 * All of them by name, also those out of service, however many requests that takes: for whoever chooses a line, or
 * looks for a number that is free.
 */
export function allExtensionsQuery(pbxId: number, type?: ExtensionType) {
  return queryOptions({
    queryKey: [...keyOfExtensions(pbxId), 'all', type],
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, type, ordering: 'name' }
      const results = await collectExtensions(query, type ? LINES_AT_ONCE : MOST_AT_ONCE, signal)
      return results.filter(({ type: own }) => own !== SYSTEM_TYPE)
    },
  })
}

function collectExtensions(
  query: AdministratedQuery,
  limit: number,
  signal: AbortSignal,
): Promise<Extension[]> {
  const options = { signal, timeout: LIST_TIMEOUT_MS }
  return collectPages(async offset =>
    takeAnswer(await getApiFamilies().extensions.getExtensions({ ...query, limit, offset }, options)),
  )
}

/** The virtual fax machines of a PBX. Where they have no list of their own, the extensions contain them. */
export function virtualFaxMachinesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...keyOfExtensions(pbxId), 'virtualFaxMachines'],
    queryFn: async ({ signal }) => {
      const { getVirtualFaxMachines, getExtensions } = getApiFamilies().extensions
      const response = await getVirtualFaxMachines(pbxId, {}, { signal })
      if (response.ok && response.data.results.length > 0) {
        return collectPages(async offset =>
          offset === 0
            ? response.data
            : takeAnswer(await getVirtualFaxMachines(pbxId, { offset }, { signal })),
        )
      }
      for (const type of FAX_MACHINE_TYPES) {
        const query = { pbx_id: pbxId, type, limit: MOST_FAX_MACHINES }
        const extensions = await getExtensions(query, { signal })
        if (extensions.ok && extensions.data.results.length > 0) return extensions.data.results
      }
      return takeAnswer(response).results
    },
  })
}

/** One with all that its form shows. @public */
export function extensionQuery(pbxId: number, extensionId: number) {
  return queryOptions({
    queryKey: [...keyOfExtensions(pbxId), 'details', extensionId],
    queryFn: async ({ signal }) =>
      takeAnswer(await getApiFamilies().extensions.getExtension(extensionId, { signal })),
  })
}

/** One that has been deleted leaves the lists at once. */
export function forgetExtension(pbxId: number, extensionId: number): void {
  queryClient.setQueriesData<Page<Extension>>({ queryKey: [...keyOfExtensions(pbxId), 'list'] }, page => {
    const results = page?.results.filter(({ id }) => id !== extensionId)
    if (!page || !results || results.length === page.results.length) return page
    return { ...page, results, count: Math.max(0, page.count - 1) }
  })
}

export function isInactive({ active, is_active }: Pick<Extension, 'active' | 'is_active'>): boolean {
  return [active, is_active].some(value => value === false || value === 0)
}

interface InfiniteExtensionsOptions {
  /** `Line`, `DialPlan` …; all of them unless given. */
  type?: string
  search?: string
  options?: QueryChoices
}

/** The user's extensions on the current PBX, page after page. */
export function useInfiniteExtensions({ type = '', search, options }: InfiniteExtensionsOptions = {}) {
  const { extensions } = useApi()
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  return useInfiniteQuery({
    ...pagedList({
      queryKey: [...keyOfExtensions(pbxId), `type-${type}`, search],
      fetchPage: async (offset, signal) => {
        if (pbxId === 0) return NO_EXTENSIONS
        const filter = { type: type ? toExtensionType(type) : undefined, search }
        return takeAnswer(
          await extensions.listLegacy({ pbx_id: pbxId, offset, limit: PAGE_SIZE, ...filter }, { signal }),
        )
      },
    }),
    ...options,
  })
}

function linesQuery(pbxId: number) {
  return queryOptions({
    queryKey: keyOfLines(pbxId),
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, type: 'ExtensionLine', limit: MOST_LINES }
      return takeAnswer(await getApiFamilies().extensions.getAllExtensions(query, { signal }))
    },
    gcTime: KEPT_MS,
    retry: false,
  })
}

/** Everybody's lines on a PBX. */
export function usePbxLineExtensions({ pbxId, options }: { pbxId: number; options?: QueryChoices }) {
  return useQuery({ ...linesQuery(pbxId), ...options, retry: false })
}

/** One of them, for whoever acts on it. The service is asked if no screen knows it yet. */
export async function findPbxLine(pbxId: number, uuid: string): Promise<Extension | undefined> {
  const isMeant = (line: Extension) => line.uuid === uuid
  const known = getKnownPbxLineExtensions(pbxId).find(isMeant)
  if (known) return known
  const { results } = await queryClient.fetchQuery({ ...linesQuery(pbxId), staleTime: 0 })
  return results.find(isMeant)
}

/** The same, as far as some screen has asked for them: for whoever acts outside of components. */
export function getKnownPbxLineExtensions(pbxId: number): Extension[] {
  return queryClient.getQueryData<Page<Extension>>(keyOfLines(pbxId))?.results ?? []
}

function keyOfLines(pbxId: number): unknown[] {
  return [...LINES_QUERY_KEY, pbxId]
}
