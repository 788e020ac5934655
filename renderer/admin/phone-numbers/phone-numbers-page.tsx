import { useUserSession } from '@/core/session/use-user-state'
import { NumbersList } from './list/numbers-list'

/** The numbers that the PBX is called at. */
export function PhoneNumbersPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <NumbersList pbxId={pbxId} />
}
