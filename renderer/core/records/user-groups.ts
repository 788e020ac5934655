// Queries and changes of the user groups of a PBX, which determine which calls their members can make.
import { queryOptions } from '@tanstack/react-query'
import { USER_GROUPS_KEY_PREFIX } from '@/core/cache/query-keys'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { UserGroup, UserGroupFields } from '@/core/service/user-groups'
import { getApiFamilies } from '@/core/session/use-api'

const PAGE_SIZE = 1000

const getUserGroupsKeyPrefix = (pbxId: number) => [...USER_GROUPS_KEY_PREFIX, pbxId]

/**
 * Creates the query for the first 1000 groups of a PBX, with message groups in a separate list. If `total` is larger
 * than the number of `groups`, a user may also belong to groups that are not listed.
 */
export function userGroupsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getUserGroupsKeyPrefix(pbxId), 'list'],
    queryFn: async ({ signal }) => {
      const { userGroups } = getApiFamilies()
      const page = unwrapResponse(await userGroups.getUserGroups(pbxId, { limit: PAGE_SIZE }, { signal }))
      const groups = page.results.filter(group => !group.is_message_group)
      const messageGroups = page.results.filter(group => group.is_message_group)
      return { groups, messageGroups, total: Math.max(0, page.count - messageGroups.length) }
    },
  })
}

export function userGroupQuery(pbxId: number, groupId: number) {
  return queryOptions({
    queryKey: [...getUserGroupsKeyPrefix(pbxId), groupId],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().userGroups.getUserGroup(pbxId, groupId, { signal })),
  })
}

/**
 * Changes a user group, without updating the cache. `change` gets the current group from the service, because other
 * administrators may have added members since the page loaded.
 */
export async function fetchAndUpdateUserGroup(
  pbxId: number,
  groupId: number,
  change: (current: UserGroup) => Partial<UserGroupFields>,
): Promise<UserGroup> {
  const { userGroups } = getApiFamilies()
  const current = unwrapResponse(await userGroups.getUserGroup(pbxId, groupId))
  return unwrapResponse(await userGroups.updateUserGroup(pbxId, groupId, change(current)))
}

/** Returns whether this is the group to which the service adds all users of the PBX. */
export function isEveryoneGroup({ auto_generated, name }: UserGroup): boolean {
  return auto_generated && name.trim().toLowerCase() === 'everyone'
}
