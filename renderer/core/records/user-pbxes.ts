// Queries for the PBXs that the signed-in user has access to.
import { type InfiniteData, useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { type ListQueryParams, nextPageOffset, type Page } from '@/core/service/pagination'
import type { PbxSummary } from '@/core/service/pbxes'
import { getApiFamilies, useApi } from '@/core/session/use-api'

export type PaginatedPbxList = Page<PbxSummary>

const PAGE_SIZE = 100

/** Creates the query for a page of the PBXs that the user has access to. */
export function paginatedUserPbxListQuery(apiParams: ListQueryParams) {
  return {
    queryKey: ['userPbxList', { apiParams }],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      unwrapResponse(await getApiFamilies().pbxes.getUserPbxList(apiParams, { signal })),
  }
}

export function useUserPbxList(apiParams: ListQueryParams = { limit: PAGE_SIZE }) {
  return useQuery({
    ...paginatedUserPbxListQuery(apiParams),
    retry: false,
    // Several components use this query. Without this option, each one that mounts would repeat a failed request.
    retryOnMount: false,
  })
}

/** Returns whether the user has access to more than one PBX. */
export function useCanSwitchPbx(): boolean {
  const { data } = useUserPbxList({ limit: 1 })
  return data !== undefined && data.count > 1
}

/** Returns the matching PBXs as an infinite query. `firstPage` is the cached first page of the unfiltered list. */
export function useUserPbxListInfinite(search: string, firstPage: PaginatedPbxList) {
  const { pbxes } = useApi()
  const initialData: InfiniteData<PaginatedPbxList, number> = { pages: [firstPage], pageParams: [0] }
  return useInfiniteQuery({
    queryKey: ['userPbxListInfinite', { search, pageSize: PAGE_SIZE }],
    queryFn: async ({ pageParam: offset, signal }) => {
      const query = { limit: PAGE_SIZE, offset, ...(search && { search }) }
      return unwrapResponse(await pbxes.getUserPbxList(query, { signal }))
    },
    initialPageParam: 0,
    getNextPageParam: nextPageOffset,
    ...(!search && { initialData }),
    retry: false,
  })
}
