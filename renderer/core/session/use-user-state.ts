import { useAtomSlice } from '@/core/storage/atom-slice'
import { type UserSessionData, userSessionDataAtom } from './user-session-record'

/** One part of the session. The component is drawn again only when that part changes. */
export function useUserSession<Slice>(select: (session: UserSessionData) => Slice): Slice {
  return useAtomSlice(userSessionDataAtom, select)
}
