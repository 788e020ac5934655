import { useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'
import { isEveryoneGroup, userGroupsQuery } from '@/core/records/user-groups'

/**
 * Returns the default groups of a new fax machine or voicemail box: everyone may read what it receives. An existing one
 * has none, also if its stored groups are unknown.
 */
export function useDefaultUserGroupIds(pbxId: number, isNew: boolean): readonly number[] {
  const { data } = useQuery({ ...userGroupsQuery(pbxId), enabled: isNew })
  // Another component may have loaded the groups, even though this query is disabled for existing records.
  const everyoneGroupId = isNew ? data?.groups.find(isEveryoneGroup)?.id : undefined
  return useMemo(() => (everyoneGroupId === undefined ? [] : [everyoneGroupId]), [everyoneGroupId])
}
