// Finds the groups that a user belongs to on one PBX.
import { queryClient } from '@/core/cache/query-client'
import { userGroupsQuery } from '@/core/records/user-groups'
import type { UserGroup } from '@/core/service/user-groups'
import { userAccountQuery } from '../users-queries'

interface KnownGroups {
  groups: UserGroup[]
  messageGroups: UserGroup[]
  total: number
}

/** Returns `undefined` if the list is incomplete, because saving would remove the user from the missing groups. */
export function findGroupIdsOfUser(
  userId: number,
  knownGroups: KnownGroups | undefined,
): number[] | undefined {
  if (!knownGroups || knownGroups.groups.length < knownGroups.total) return undefined
  return [...knownGroups.groups, ...knownGroups.messageGroups]
    .filter(({ users }) => users.includes(userId))
    .map(({ id }) => id)
}

/** Fetches the ids of the user's current groups on a PBX. Throws if the service doesn't return all groups. */
export async function fetchGroupIdsOfUser(userId: number, pbxId: number): Promise<number[]> {
  const { pbx_users = [] } = await queryClient.fetchQuery({ ...userAccountQuery(userId), staleTime: 0 })
  const reportedIds = pbx_users.find(({ pbx_id }) => pbx_id === pbxId)?.user_groups
  if (reportedIds) return reportedIds
  const groups = await queryClient.fetchQuery({ ...userGroupsQuery(pbxId), staleTime: 0 })
  const groupIds = findGroupIdsOfUser(userId, groups)
  if (!groupIds) throw new Error(`The groups of user ${userId} on PBX ${pbxId} are not all known.`)
  return groupIds
}
