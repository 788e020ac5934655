// The lines and other extensions of a PBX, as many screens list them.
import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { type QueryChoices, queryClient } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import { type Extension, toExtensionType } from '@/core/service/extensions'
import { nextPageOffset, type Page, previousPageOffset } from '@/core/service/paging'
import { useApi } from './use-api'
import { useUserSession } from './use-user-state'

const PAGE_SIZE = 100
const MOST_LINES = 999
const KEPT_MS = 15 * 60_000
const NO_EXTENSIONS: Page<Extension> = { count: 0, next: null, previous: null, results: [] }

interface InfiniteExtensionsOptions {
  /** `Line`, `DialPlan` …; all of them unless given. */
  type?: string
  search?: string
  options?: QueryChoices
}

/** The user's extensions on the current PBX, page after page; `results` holds those of all loaded pages. */
export function useInfiniteExtensions({ type = '', search, options }: InfiniteExtensionsOptions = {}) {
  const { extensions } = useApi()
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  const query = useInfiniteQuery({
    retry: false,
    ...options,
    queryKey: ['extensions', pbxId, `type-${type}`, search],
    queryFn: async ({ pageParam: offset, signal }) => {
      if (pbxId === 0) return NO_EXTENSIONS
      const filter = { type: type ? toExtensionType(type) : undefined, search }
      return takeAnswer(
        await extensions.listLegacy({ pbx_id: pbxId, offset, limit: PAGE_SIZE, ...filter }, { signal }),
      )
    },
    initialPageParam: 0,
    getNextPageParam: page => nextPageOffset(page),
    getPreviousPageParam: page => previousPageOffset(page),
  })
  return { ...query, results: query.data?.pages.flatMap(page => page.results) ?? [] }
}

/** Everybody's lines on a PBX. */
export function usePbxLineExtensions({ pbxId, options }: { pbxId: number; options?: QueryChoices }) {
  const { extensions } = useApi()
  return useQuery({
    gcTime: KEPT_MS,
    ...options,
    retry: false,
    queryKey: keyOfLines(pbxId),
    queryFn: async ({ signal }) => {
      const query = { pbx_id: pbxId, type: 'ExtensionLine', limit: MOST_LINES }
      return takeAnswer(await extensions.getAllExtensions(query, { signal }))
    },
  })
}

/** The same, as far as some screen has asked for them: for whoever acts outside of components. */
export function getKnownPbxLineExtensions(pbxId: number): Extension[] {
  return queryClient.getQueryData<Page<Extension>>(keyOfLines(pbxId))?.results ?? []
}

function keyOfLines(pbxId: number): unknown[] {
  return ['pbx_line_extensions', pbxId]
}
