// The PBXs that the signed-in user may reach.
import { type InfiniteData, useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { takeAnswer } from '@/core/http/take-answer'
import { type ListQuery, nextPageOffset, type Page } from '@/core/service/paging'
import type { PbxSummary } from '@/core/service/pbxes'
import { getApiFamilies, useApi } from '@/core/session/use-api'

export type PbxPage = Page<PbxSummary>

const PAGE_SIZE = 100

export function userPbxListQuery(apiParams: ListQuery) {
  return {
    queryKey: ['userPbxList', { apiParams }],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      takeAnswer(await getApiFamilies().pbxes.getUserPbxList(apiParams, { signal })),
  }
}

export function useUserPbxList(apiParams: ListQuery = { limit: PAGE_SIZE }) {
  return useQuery({
    ...userPbxListQuery(apiParams),
    retry: false,
    // Several components ask at once: each new one would begin again what has failed.
    retryOnMount: false,
  })
}

/** There is more than the one PBX to choose from. */
export function useCanSwitchPbx(): boolean {
  const { data } = useUserPbxList({ limit: 1 })
  return data !== undefined && data.count > 1
}

/** Page after page of the PBXs that match; the first page of all of them is known already. */
export function useUserPbxListInfinite(search: string, firstPage: PbxPage) {
  const { pbxes } = useApi()
  const known: InfiniteData<PbxPage, number> = { pages: [firstPage], pageParams: [0] }
  return useInfiniteQuery({
    queryKey: ['userPbxListInfinite', { search, pageSize: PAGE_SIZE }],
    queryFn: async ({ pageParam: offset, signal }) => {
      const query = { limit: PAGE_SIZE, offset, ...(search && { search }) }
      return takeAnswer(await pbxes.getUserPbxList(query, { signal }))
    },
    initialPageParam: 0,
    getNextPageParam: nextPageOffset,
    ...(!search && { initialData: known }),
    retry: false,
  })
}
