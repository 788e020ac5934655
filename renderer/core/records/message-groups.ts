// The message groups of a PBX, whoever belongs to them.
import { queryOptions } from '@tanstack/react-query'
import { MESSAGE_GROUPS_QUERY_KEY, OWN_MESSAGE_GROUPS_QUERY_KEY } from '@/core/cache/query-keys'
import { takeAnswer } from '@/core/http/take-answer'
import type { ListQuery } from '@/core/service/paging'
import { getApiFamilies } from '@/core/session/use-api'

/** More than any PBX has. */
const MOST_AT_ONCE = 10_000

/** Everything that is known of them hangs below it. */
export const keyOfMessageGroups = (pbxId: number) => [...MESSAGE_GROUPS_QUERY_KEY, pbxId]

/** Of those that the user belongs to. */
export const keyOfOwnMessageGroups = (pbxId: number | undefined) => [...OWN_MESSAGE_GROUPS_QUERY_KEY, pbxId]

export function messageGroupListQuery(pbxId: number, query: ListQuery) {
  return {
    queryKey: [...keyOfMessageGroups(pbxId), 'list', query],
    queryFn: async ({ signal }: { signal: AbortSignal }) =>
      takeAnswer(await getApiFamilies().messaging.getMessageGroupsV1(pbxId, query, { signal })),
  }
}

/** All of them. */
export function messageGroupsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...keyOfMessageGroups(pbxId), 'all'],
    queryFn: async context =>
      (await messageGroupListQuery(pbxId, { limit: MOST_AT_ONCE }).queryFn(context)).results,
  })
}
