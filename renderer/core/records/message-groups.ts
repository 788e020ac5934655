// The message groups of a PBX, whoever belongs to them.
import { queryOptions } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import type { ListQuery } from '@/core/service/paging'
import { getApiFamilies } from '@/core/session/use-api'

/** More than any PBX has. */
const MOST_AT_ONCE = 10_000

/** Everything that is known of them hangs below it. */
export const keyOfMessageGroups = (pbxId: number) => ['messagingGroups', pbxId]

/** Of those that the user belongs to. */
export const keyOfOwnMessageGroups = (pbxId: number | undefined) => ['messageGroups', pbxId]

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

/** After a change to one of them or to its members: every screen that shows some asks anew. */
export function refreshMessageGroups(pbxId: number): void {
  for (const queryKey of [keyOfMessageGroups(pbxId), keyOfOwnMessageGroups(pbxId)]) {
    void queryClient.invalidateQueries({ queryKey })
  }
}
