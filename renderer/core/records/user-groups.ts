// The groups of a PBX: who may call where.
import { queryOptions } from '@tanstack/react-query'
import { USER_GROUPS_QUERY_KEY } from '@/core/cache/query-keys'
import { takeAnswer } from '@/core/http/take-answer'
import type { UserGroup, UserGroupFields } from '@/core/service/user-groups'
import { getApiFamilies } from '@/core/session/use-api'

const MOST_AT_ONCE = 1000

const keyOfUserGroups = (pbxId: number) => [...USER_GROUPS_QUERY_KEY, pbxId]

/**
 * As many as one request gives, those of the texts by themselves. Where `total` is more, somebody may be in groups that
 * are not among them.
 */
export function userGroupsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...keyOfUserGroups(pbxId), 'list'],
    queryFn: async ({ signal }) => {
      const { userGroups } = getApiFamilies()
      const page = takeAnswer(await userGroups.getUserGroups(pbxId, { limit: MOST_AT_ONCE }, { signal }))
      const groups = page.results.filter(group => !group.is_message_group)
      const messageGroups = page.results.filter(group => group.is_message_group)
      return { groups, messageGroups, total: Math.max(0, page.count - messageGroups.length) }
    },
  })
}

export function userGroupQuery(pbxId: number, groupId: number) {
  return queryOptions({
    queryKey: [...keyOfUserGroups(pbxId), groupId],
    queryFn: async ({ signal }) =>
      takeAnswer(await getApiFamilies().userGroups.getUserGroup(pbxId, groupId, { signal })),
  })
}

/**
 * Reads the group again right before it is written: others may have added somebody since it came onto the screen.
 */
export async function changeUserGroup(
  pbxId: number,
  groupId: number,
  change: (current: UserGroup) => Partial<UserGroupFields>,
): Promise<UserGroup> {
  const { userGroups } = getApiFamilies()
  const current = takeAnswer(await userGroups.getUserGroup(pbxId, groupId))
  return takeAnswer(await userGroups.updateUserGroup(pbxId, groupId, change(current)))
}

/** The service keeps everybody of the PBX in it. */
export function isEveryoneGroup({ auto_generated, name }: UserGroup): boolean {
  return auto_generated && name.trim().toLowerCase() === 'everyone'
}
