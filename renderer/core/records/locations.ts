// Queries for the locations of a PBX: its offices, with the phone number that their emergency calls show.
import { queryOptions } from '@tanstack/react-query'
import { LOCATIONS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ListQueryParams } from '@/core/service/pagination'
import { getApiFamilies } from '@/core/session/use-api'

/** Returns the start of the query keys of all locations of a PBX. */
export const getLocationsKeyPrefix = (pbxId: number) => [...LOCATIONS_KEY_PREFIX, pbxId]

/** More locations than any PBX has. */
const MAX_LOCATIONS = 1000

/** Creates the query for one page of the locations of a PBX. */
export function paginatedLocationsQuery(pbxId: number, query: ListQueryParams) {
  return {
    queryKey: [...getLocationsKeyPrefix(pbxId), query],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      unwrapResponse(
        await getApiFamilies().pbxLocations.getLocations({ pbx_id: pbxId, ...query }, { signal }),
      ),
  }
}

/** Creates the query for all locations of a PBX, sorted by name. Its data is a single page. */
export function allLocationsQuery(pbxId: number) {
  return queryOptions(paginatedLocationsQuery(pbxId, { limit: MAX_LOCATIONS, ordering: 'name' }))
}
