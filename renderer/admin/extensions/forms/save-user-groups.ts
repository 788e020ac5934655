import { queryClient } from '@/core/cache/query-client'
import { changeRecord } from '@/core/records/changes'
import { userGroupsQuery } from '@/core/records/user-groups'
import { getApiFamilies } from '@/core/session/use-api'
import { applySelectionChanges, type SelectionChanges } from '@/ui/fields/selection-changes'

interface UserGroupsToSave {
  /** Ids of the stored groups, or `undefined` for a new extension. */
  stored: readonly number[] | undefined
  /** Ids of the groups that a new extension gets by default. */
  defaultGroupIds: readonly number[]
  selectionChanges: SelectionChanges
}

/** Saves the groups whose members may read what an extension receives. Resolves to the changed fields. */
export async function saveUserGroupsOfExtension(
  pbxId: number,
  extensionId: number,
  { stored, defaultGroupIds, selectionChanges }: UserGroupsToSave,
): Promise<{ user_group_ids?: number[] }> {
  // If the user changed nothing and the default groups are unknown, the service decides.
  if (selectionChanges.size === 0 && (stored || defaultGroupIds.length === 0)) return {}
  const user_group_ids = await removeDeletedGroups(
    pbxId,
    applySelectionChanges(stored ?? defaultGroupIds, selectionChanges),
  )
  const { updateUserGroups } = getApiFamilies().extensions
  await changeRecord('extension', updateUserGroups(extensionId, { user_group_ids }))
  return { user_group_ids }
}

/** Removes the ids of deleted groups, because the service rejects all groups if one of them no longer exists. */
async function removeDeletedGroups(pbxId: number, ids: number[]): Promise<number[]> {
  const request = queryClient.fetchQuery({ ...userGroupsQuery(pbxId), staleTime: 0, retry: false })
  const list = await request.catch(() => undefined)
  const isComplete = list !== undefined && list.groups.length >= list.total
  if (!isComplete) return ids
  const existingIds = new Set([...list.groups, ...list.messageGroups].map(({ id }) => id))
  return ids.filter(id => existingIds.has(id))
}
