import { useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'
import { isEveryoneGroup, userGroupsQuery } from '@/core/records/user-groups'

/** Returns the default groups of a new fax machine or voicemail box: everyone may read what it receives. */
export function useDefaultUserGroupIds(pbxId: number, isNew: boolean): readonly number[] {
  const { data } = useQuery({ ...userGroupsQuery(pbxId), enabled: isNew })
  const everyoneGroupId = data?.groups.find(isEveryoneGroup)?.id
  return useMemo(() => (everyoneGroupId === undefined ? [] : [everyoneGroupId]), [everyoneGroupId])
}
