import { useUserSession } from '@/core/session/use-user-state'
import { GroupsList } from './list/groups-list'

/** The inboxes for texts that several people share. */
export function MessagingGroupsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <GroupsList pbxId={pbxId} />
}
