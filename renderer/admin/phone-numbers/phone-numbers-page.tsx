import { useUserSession } from '@/core/session/use-user-session'
import { PhoneNumbersList } from './list/numbers-list'

/** The page with the phone numbers of the PBX. */
export function PhoneNumbersPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <PhoneNumbersList pbxId={pbxId} />
}
