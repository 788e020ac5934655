import { fetchAndUpdateUserGroup, isEveryoneGroup } from '@/core/records/user-groups'
import type { UserGroup } from '@/core/service/user-groups'

/** Whether the user should be a member, by group id. */
export type GroupMembershipChanges = ReadonlyMap<number, boolean>

export function isGroupSelected(
  group: UserGroup,
  userId: number,
  membershipChanges: GroupMembershipChanges,
): boolean {
  return isEveryoneGroup(group) || (membershipChanges.get(group.id) ?? group.users.includes(userId))
}

export function findGroupsWithChangedMembership(
  groups: readonly UserGroup[],
  userId: number,
  membershipChanges: GroupMembershipChanges,
): UserGroup[] {
  return groups.filter(
    group => isGroupSelected(group, userId, membershipChanges) !== group.users.includes(userId),
  )
}

/** Thrown for the first group that could not be saved. All groups before it have been saved. */
export class GroupUpdateError extends Error {
  constructor(
    readonly group: UserGroup,
    override readonly cause: unknown,
  ) {
    super(group.name)
  }
}

/** Saves one group after the other. Each is read again first, so that changes by others are kept. */
export async function saveGroupMemberships(
  changedGroups: readonly UserGroup[],
  userId: number,
  membershipChanges: GroupMembershipChanges,
): Promise<void> {
  for (const group of changedGroups) {
    const isMember = isGroupSelected(group, userId, membershipChanges)
    try {
      await fetchAndUpdateUserGroup(group.pbx_id, group.id, ({ users }) => {
        const others = users.filter(id => id !== userId)
        return { users: isMember ? [...others, userId] : others }
      })
    } catch (failure) {
      throw new GroupUpdateError(group, failure)
    }
  }
}
