import { useQuery } from '@tanstack/react-query'
import { useUserSession } from '@/core/session/use-user-session'
import { unreadFaxCountQuery } from './fax-queries'

/** Returns the number of unread faxes of the PBX, or undefined until it is known. */
export function useUnreadFaxCount(): number | undefined {
  return useQuery(unreadFaxCountQuery(useUserSession(session => session.pbxId))).data
}
