import { useUserSession } from '@/core/session/use-user-session'
import { MessageGroupsList } from './list/groups-list'

/** Lists the shared inboxes for texts. */
export function MessagingGroupsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <MessageGroupsList pbxId={pbxId} />
}
