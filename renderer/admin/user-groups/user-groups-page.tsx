import { useUserSession } from '@/core/session/use-user-state'
import { UserGroupsList } from './list/user-groups-list'

/** Who may call where, by groups of people. */
export function UserGroupsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <UserGroupsList pbxId={pbxId} />
}
