// Queries for all message groups of a PBX, including those that the user is not a member of.
import { queryOptions } from '@tanstack/react-query'
import { MESSAGE_GROUPS_KEY_PREFIX, OWN_MESSAGE_GROUPS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { ListQueryParams } from '@/core/service/pagination'
import { getApiFamilies } from '@/core/session/use-api'

/** More groups than any PBX has. */
const MAX_GROUPS = 10_000

/** Returns the start of the query keys of all message groups of a PBX. */
export const getMessageGroupsKeyPrefix = (pbxId: number) => [...MESSAGE_GROUPS_KEY_PREFIX, pbxId]

/** Returns the query key of the message groups that the user is a member of. */
export const getOwnMessageGroupsQueryKey = (pbxId: number | undefined) => [
  ...OWN_MESSAGE_GROUPS_KEY_PREFIX,
  pbxId,
]

/** Creates the query for one page of the message groups of a PBX. */
export function paginatedMessageGroupsQuery(pbxId: number, query: ListQueryParams) {
  return {
    queryKey: [...getMessageGroupsKeyPrefix(pbxId), 'list', query],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      unwrapResponse(await getApiFamilies().messaging.getMessageGroupsV1(pbxId, query, { signal })),
  }
}

/** Creates the query for all message groups of a PBX. */
export function allMessageGroupsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getMessageGroupsKeyPrefix(pbxId), 'all'],
    queryFn: async context =>
      (await paginatedMessageGroupsQuery(pbxId, { limit: MAX_GROUPS }).queryFn(context)).results,
  })
}
