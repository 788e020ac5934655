// The offices of a PBX: where its lines stand, and what their emergency calls show.
import { queryOptions } from '@tanstack/react-query'
import { LOCATIONS_QUERY_KEY } from '@/core/cache/query-keys'
import { takeAnswer } from '@/core/http/take-answer'
import type { ListQuery } from '@/core/service/paging'
import { getApiFamilies } from '@/core/session/use-api'

/** Everything that is known of them hangs below it. */
export const keyOfLocations = (pbxId: number) => [...LOCATIONS_QUERY_KEY, pbxId]

/** More than any PBX has. */
const MOST_AT_ONCE = 1000

export function locationListQuery(pbxId: number, query: ListQuery) {
  return {
    queryKey: [...keyOfLocations(pbxId), query],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      takeAnswer(await getApiFamilies().pbxLocations.getLocations({ pbx_id: pbxId, ...query }, { signal })),
  }
}

/** All of them by name, to choose from: a page of them, its `results` in their order. */
export function locationsQuery(pbxId: number) {
  return queryOptions(locationListQuery(pbxId, { limit: MOST_AT_ONCE, ordering: 'name' }))
}
