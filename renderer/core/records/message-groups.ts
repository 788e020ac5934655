// The message groups of a PBX, whoever belongs to them.
import { queryOptions } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import type { ListQuery } from '@/core/service/paging'
import { getApiFamilies } from '@/core/session/use-api'

const KEY = ['messagingGroups']
const KEY_OF_OWN = ['messageGroups']

/** More than any PBX has. */
const MOST_AT_ONCE = 10_000

/** Everything that is known of them hangs below it. */
export const keyOfMessageGroups = (pbxId: number) => [...KEY, pbxId]

/** Whose lines belong to them: no part of the groups', so that a new name has nobody counted anew. */
export const KEY_OF_GROUP_MEMBERS = ['messagingGroupMembers']

/** Of those that the user belongs to. */
export const keyOfOwnMessageGroups = (pbxId: number | undefined) => [...KEY_OF_OWN, pbxId]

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

/** After a change to one of them, its members or its numbers: every screen that shows some asks anew. */
export function refreshMessageGroups(): void {
  for (const queryKey of [KEY, KEY_OF_OWN]) void queryClient.invalidateQueries({ queryKey })
}
