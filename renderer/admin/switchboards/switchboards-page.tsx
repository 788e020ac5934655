import { useUserSession } from '@/core/session/use-user-session'
import { SwitchboardsList } from './list/switchboards-list'

/** Lists the switchboards of the PBX. */
export function SwitchboardsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <SwitchboardsList pbxId={pbxId} />
}
