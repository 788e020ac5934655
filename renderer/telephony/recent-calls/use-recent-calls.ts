/*
 * Lets a component show the recent contacts of one PBX, limited to the calls of the signed-in
 * user.
 */
import { useEffect, useMemo } from 'react'
import { useUserSession } from '@/core/session/use-user-state'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { filterCallsOfUser, migrateRecentCalls, type RecentContact, recentCallsAtom } from './recent-calls'

/** Returns the contacts that the user has called on this PBX, the latest first. */
export function useRecentContacts(pbxId: number | undefined): RecentContact[] {
  // Undefined without a PBX or without an entry for it; the fallback below covers both.
  const calls = useAtomSlice(recentCallsAtom, all => (pbxId === undefined ? undefined : all.get(pbxId)))
  useEffect(() => {
    if (pbxId !== undefined) migrateRecentCalls(pbxId)
  }, [pbxId])
  const userId = useUserSession(session => session.sessionUser?.id)
  // Memoized, so the array stays the same until the calls or the user change.
  return useMemo(() => filterCallsOfUser(calls ?? [], userId).map(call => call.contact), [calls, userId])
}
