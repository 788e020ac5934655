// Queries for a message group and its members, and requests that change them.
import { queryOptions } from '@tanstack/react-query'
import { isNotFoundError } from '@/core/cache/failures'
import { queryClient } from '@/core/cache/query-client'
import { MESSAGE_GROUP_MEMBERS_KEY_PREFIX } from '@/core/cache/query-keys'
import { updateCachedRecord } from '@/core/cache/saved-record'
import type { ApiResponse } from '@/core/http/api-response'
import { createRecordOnce, is4xxError } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { changeRecord, invalidateRecords } from '@/core/records/changes'
import { getMessageGroupsKeyPrefix } from '@/core/records/message-groups'
import type { MessageGroup, MessageGroupChanges } from '@/core/service/messaging'
import { getApiFamilies } from '@/core/session/use-api'

/**
 * The members are read in a single request with this limit, and no second page is fetched.
 */
const MAX_MEMBERS = 1000

/**
 * The key starts with the prefix of the group lists, so invalidating that prefix also covers the
 * single group.
 */
export function messageGroupQuery(pbxId: number, groupId: number) {
  return queryOptions({
    queryKey: [...getMessageGroupsKeyPrefix(pbxId), groupId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().messaging.getMessageGroup(groupId, { signal })),
  })
}

/**
 * The details page and the count cell in the list both use this query. They share one cache entry
 * per group and differ only in what they select from it.
 */
export function messageGroupMembersQuery(pbxId: number, groupId: number) {
  return queryOptions({
    queryKey: [...MESSAGE_GROUP_MEMBERS_KEY_PREFIX, pbxId, groupId],
    queryFn: async ({ signal }) => {
      const query = { group_id: groupId, limit: MAX_MEMBERS }
      const response = await getApiFamilies().messaging.getMessageGroupMembers(query, { signal })
      // A not-found response counts as a group without members, so the query succeeds with an
      // empty list instead of failing.
      return isNotFoundError(response) ? [] : unwrapResponse(response).results
    },
  })
}

export function createMessageGroupOnce(pbxId: number, name: string, numberId: number): Promise<MessageGroup> {
  const { messaging } = getApiFamilies()
  const group = { pbx_id: pbxId, name, primary_phone_number_id: numberId }
  return createRecordOnce({
    key: ['messageGroup', group],
    create: () => changeRecord('messageGroup', messaging.createMessageGroup(group)),
    // The search may also return names that merely contain the text, such as "Sales West" for
    // "Sales", so only exact matches are kept.
    findEqual: async () => {
      const { results } = unwrapResponse(await messaging.getMessageGroupsV1(pbxId, { search: name }))
      return results.filter(candidate => candidate.name === name)
    },
  })
}

/**
 * Updates a group. The group is fetched again first, because another administrator may have given it a number since
 * the page loaded.
 */
export async function refetchAndUpdateMessageGroup(
  pbxId: number,
  groupId: number,
  apply: (current: MessageGroup) => MessageGroupChanges,
): Promise<void> {
  // `apply` receives the group fetched here, not the cached one, so callers must compute their
  // changes from its argument.
  const { messaging } = getApiFamilies()
  const current = unwrapResponse(await messaging.getMessageGroup(groupId))
  const saved = await changeRecord('messageGroup', messaging.updateMessageGroup(groupId, apply(current)))
  await updateCachedRecord(messageGroupQuery(pbxId, groupId).queryKey, saved)
}

export function deleteGroup(groupId: number): Promise<unknown> {
  return changeRecord('messageGroup', getApiFamilies().messaging.deleteMessageGroup(groupId))
}

/**
 * Relies on `changeMembers` refetching before its failure arrives here; otherwise the cached
 * members would predate the request.
 */
export async function addLineToMessageGroup(pbxId: number, groupId: number, lineId: number): Promise<void> {
  const member = { group_id: groupId, extension_id: lineId }
  try {
    await changeMembers(getApiFamilies().messaging.addMessageGroupMember(member))
  } catch (failure) {
    // The members have been refetched. If only the response was lost, the line is one of them.
    const members = queryClient.getQueryData(messageGroupMembersQuery(pbxId, groupId).queryKey)
    if (is4xxError(failure) || !members?.some(({ extension_id }) => extension_id === lineId)) throw failure
  }
}

/**
 * Removing a member that is already gone resolves like a normal removal, because `changeMembers`
 * accepts a not-found response.
 */
export async function removeMemberFromMessageGroup(memberId: number): Promise<void> {
  await changeMembers(getApiFamilies().messaging.removeMessageGroupMember(memberId))
}

/** Resolves once the members have been refetched, so that a line can't be added twice. */
async function changeMembers(request: Promise<ApiResponse<unknown>>): Promise<void> {
  try {
    const response = await request
    // Another administrator may have removed the member already.
    if (!isNotFoundError(response)) unwrapResponse(response)
  } finally {
    // In `finally`, because a request that failed on the way back may still have changed the
    // members. It is awaited so that callers see the new list when they continue.
    await invalidateRecords('messageGroupMember')
  }
}
