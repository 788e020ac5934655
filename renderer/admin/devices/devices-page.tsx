import { useUserSession } from '@/core/session/use-user-session'
import { DevicesList } from './list/devices-list'

/** The page with the desk phones of the PBX. */
export function DevicesPage() {
  const pbxId = useUserSession(session => session.pbxId)
  // The key resets the selection, the filters and the search when the user switches the PBX.
  return Boolean(pbxId) && pbxId !== undefined && <DevicesList key={pbxId} pbxId={pbxId} />
}
