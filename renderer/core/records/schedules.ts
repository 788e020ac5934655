// Queries for the schedules of a PBX, as options of select fields.
import { queryOptions } from '@tanstack/react-query'
import { SCHEDULES_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { fetchAllListPages } from '@/core/service/pagination'
import { getApiFamilies } from '@/core/session/use-api'

const PAGE_SIZE = 300

/** Returns the start of the query keys of all schedules of a PBX. */
export const getSchedulesKeyPrefix = (pbxId: number) => [...SCHEDULES_KEY_PREFIX, pbxId]

/** Creates the query for all schedules of a PBX, with the numeric ids and uuids that switchboards use. */
export function schedulesWithIdAndUuidQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getSchedulesKeyPrefix(pbxId), 'numbered'],
    queryFn: ({ signal }) =>
      fetchAllListPages(async offset => {
        const query = { pbx_id: pbxId, limit: PAGE_SIZE, offset: offset || undefined }
        return unwrapResponse(await getApiFamilies().schedules.getSchedules(query, { signal }))
      }),
  })
}
