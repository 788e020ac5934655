// The time zones that users can select for a PBX.
import { queryOptions } from '@tanstack/react-query'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getApiFamilies } from '@/core/session/use-api'

/** The list never becomes stale, because time zones practically never change. */
export function timeZonesQuery() {
  return queryOptions({
    queryKey: ['timeZones'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().pbxes.getTimeZones({}, { signal })).results,
    retry: false,
    staleTime: Number.POSITIVE_INFINITY,
  })
}
