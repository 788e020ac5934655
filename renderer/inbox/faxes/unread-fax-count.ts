import { useQuery } from '@tanstack/react-query'
import { useUserSession } from '@/core/session/use-user-state'
import { unreadFaxCountQuery } from './fax-queries'

/** The faxes of the PBX that nobody has read, once it is known. */
export function useUnreadFaxCount(): number | undefined {
  return useQuery(unreadFaxCountQuery(useUserSession(session => session.pbxId))).data
}
