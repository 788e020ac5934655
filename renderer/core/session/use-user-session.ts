import { useAtomSlice } from '@/core/storage/atom-slice'
import { type UserSessionData, userSessionDataAtom } from './user-session-record'

/** Returns a part of the session. The component renders again only if that part changes. */
export function useUserSession<Slice>(select: (session: UserSessionData) => Slice): Slice {
  return useAtomSlice(userSessionDataAtom, select)
}
