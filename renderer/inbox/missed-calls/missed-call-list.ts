import { createInfiniteListQuery, selectRecordsAndCount } from '@/core/cache/paged-list'
import { createPollingInterval } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { MissedCallRecord, MissedCallsQueryParams } from '@/core/service/calls'
import { getApiFamilies } from '@/core/session/use-api'

const PAGE_SIZE = 25
const REFETCH_EVERY_MS = 60_000

/** Returns the start of the query keys of all lists of missed calls of a PBX. */
export const getMissedCallListsKeyPrefix = (pbxId: number) => ['missedCalls', pbxId]

export type MissedCallFilter = Omit<MissedCallsQueryParams, 'pbx_ids' | 'limit' | 'offset' | 'ordering'>

/** Creates the query for the missed calls of a PBX, newest first, and their total number. */
export function infiniteMissedCallListQuery(pbxId: number, filter: MissedCallFilter) {
  return {
    ...createInfiniteListQuery({
      queryKey: [...getMissedCallListsKeyPrefix(pbxId), filter],
      keepsPreviousRecords: true,
      fetchPage: async (offset, signal) => {
        const query = { ...filter, pbx_ids: pbxId, limit: PAGE_SIZE, offset, ordering: '-started_at' }
        return unwrapResponse(await getApiFamilies().calls.getMissedCalls(query, { signal }))
      },
    }),
    // A returning user expects the newest calls.
    staleTime: 0,
    refetchInterval: createPollingInterval(REFETCH_EVERY_MS),
    select: selectRecordsAndCount<MissedCallRecord>,
  }
}
