// The time zones that users can select for a PBX.
import { queryOptions } from '@tanstack/react-query'
import { takeAnswer } from '@/core/http/take-answer'
import { getApiFamilies } from '@/core/session/use-api'

/** The list never becomes stale, because time zones practically never change. */
export function timeZonesQuery() {
  return queryOptions({
    queryKey: ['timeZones'],
    queryFn: async ({ signal }) =>
      takeAnswer(await getApiFamilies().pbxes.getTimeZones({}, { signal })).results,
    retry: false,
    staleTime: Number.POSITIVE_INFINITY,
  })
}
