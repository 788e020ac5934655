// Queries for the locations of a PBX: its offices with their emergency numbers.
import { queryOptions } from '@tanstack/react-query'
import { LOCATIONS_QUERY_KEY } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ListQuery } from '@/core/service/paging'
import { getApiFamilies } from '@/core/session/use-api'

/** Returns the start of the query keys of all locations of a PBX. */
export const locationsQueryKey = (pbxId: number) => [...LOCATIONS_QUERY_KEY, pbxId]

/** More locations than any PBX has. */
const MOST_AT_ONCE = 1000

export function locationListQuery(pbxId: number, query: ListQuery) {
  return {
    queryKey: [...locationsQueryKey(pbxId), query],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      unwrapResponse(
        await getApiFamilies().pbxLocations.getLocations({ pbx_id: pbxId, ...query }, { signal }),
      ),
  }
}

/** Creates the query for all locations of a PBX, sorted by name. Its data is a single page. */
export function locationsQuery(pbxId: number) {
  return queryOptions(locationListQuery(pbxId, { limit: MOST_AT_ONCE, ordering: 'name' }))
}
