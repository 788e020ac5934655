import { useUserSession } from '@/core/session/use-user-session'
import { UserGroupsList } from './list/user-groups-list'

/** Lists the user groups, which decide what calls their members may make. */
export function UserGroupsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <UserGroupsList pbxId={pbxId} />
}
