import { queryOptions, skipToken, useQuery } from '@tanstack/react-query'
import { refetchWithRetries } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { noop } from '@/core/page/noop'
import { getOwnMessageGroupsQueryKey } from '@/core/records/message-groups'
import type { UserMessageGroup } from '@/core/service/messaging'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { unreadCountPollingOptions } from '@/inbox/unread-count-polling-options'

/** Creates the query for the message groups of the user on a PBX. */
export function ownMessageGroupsQuery(pbxId: number | undefined) {
  return queryOptions({
    ...unreadCountPollingOptions,
    queryKey: getOwnMessageGroupsQueryKey(pbxId),
    queryFn: pbxId
      ? async ({ signal }) =>
          unwrapResponse(await getApiFamilies().messaging.getMessageGroups(pbxId, { signal })).results
      : skipToken,
  })
}

/** Returns the number of unread threads in all groups, or undefined until it is known. */
export function useUnreadThreadCount(): number | undefined {
  const pbxId = useUserSession(session => session.pbxId)
  return useQuery({ ...ownMessageGroupsQuery(pbxId), select: countUnreadThreads }).data
}

let isFetching = false
/** The PBX whose groups have changed since the last request was sent. */
let changedPbxId: number | undefined

/**
 * Refetches the message groups of a PBX after a text was received or read. Calls during a request cause only one more
 * request.
 */
export async function refetchOwnMessageGroups(pbxId: number | undefined): Promise<void> {
  changedPbxId = pbxId
  if (isFetching) return
  isFetching = true
  while (changedPbxId !== undefined) {
    const query = ownMessageGroupsQuery(changedPbxId)
    changedPbxId = undefined
    await refetchWithRetries(query).catch(noop)
  }
  isFetching = false
}

export function countUnreadThreads(groups: UserMessageGroup[]): number {
  return groups.reduce((total, group) => total + group.unread_indicator_count, 0)
}
