// The schedules of a PBX, as whoever chooses one lists them.
import { queryOptions } from '@tanstack/react-query'
import { SCHEDULES_QUERY_KEY } from '@/core/cache/query-keys'
import { takeAnswer } from '@/core/http/take-answer'
import { collectPages } from '@/core/service/paging'
import { getApiFamilies } from '@/core/session/use-api'

const MOST_AT_ONCE = 300

/** Everything that is known of them hangs below it. @public */
export const keyOfSchedules = (pbxId: number) => [...SCHEDULES_QUERY_KEY, pbxId]

/** By the number and the uuid that switchboards know them by. */
export function numberedSchedulesQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...keyOfSchedules(pbxId), 'numbered'],
    queryFn: ({ signal }) =>
      collectPages(async offset => {
        const query = { pbx_id: pbxId, limit: MOST_AT_ONCE, offset: offset || undefined }
        return takeAnswer(await getApiFamilies().schedules.getSchedules(query, { signal }))
      }),
  })
}
