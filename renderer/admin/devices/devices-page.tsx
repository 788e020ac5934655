import { useUserSession } from '@/core/session/use-user-state'
import { DevicesList } from './list/devices-list'

/** The desk phones of the PBX. */
export function DevicesPage() {
  const pbxId = useUserSession(session => session.pbxId)
  // Nothing that was ticked, filtered or searched on one PBX is meant for the next.
  return Boolean(pbxId) && pbxId !== undefined && <DevicesList key={pbxId} pbxId={pbxId} />
}
