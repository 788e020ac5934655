// The time zones that a PBX can be set to.
import { queryOptions } from '@tanstack/react-query'
import { takeAnswer } from '@/core/http/take-answer'
import { getApiFamilies } from '@/core/session/use-api'

/** They never change while somebody works. */
export function timeZonesQuery() {
  return queryOptions({
    queryKey: ['timeZones'],
    queryFn: async ({ signal }) =>
      takeAnswer(await getApiFamilies().pbxes.getTimeZones({}, { signal })).results,
    retry: false,
    staleTime: Number.POSITIVE_INFINITY,
  })
}
