/*
 * Connects components to the stored calls of one PBX: it selects the list, migrates an old one if
 * needed, and filters by the signed-in user.
 */
import { useEffect, useMemo } from 'react'
import { useUserSession } from '@/core/session/use-user-session'
import { useAtomSlice } from '@/core/storage/atom-slice'
import {
  filterDialedCallsOfUser,
  migrateRecentlyDialedCalls,
  type RecentlyDialedContact,
  recentlyDialedCallsByPbxAtom,
} from './recently-dialed-calls'

/** Returns the contacts that the user has called on this PBX, the latest first. */
export function useRecentlyDialedContacts(pbxId: number | undefined): RecentlyDialedContact[] {
  const calls = useAtomSlice(recentlyDialedCallsByPbxAtom, all =>
    pbxId === undefined ? undefined : all.get(pbxId),
  )
  // Migrating writes to the store, so it waits until after the render. The migrated calls then
  // arrive through the atom above.
  useEffect(() => {
    if (pbxId !== undefined) migrateRecentlyDialedCalls(pbxId)
  }, [pbxId])
  const userId = useUserSession(session => session.sessionUser?.id)
  return useMemo(
    () => filterDialedCallsOfUser(calls ?? [], userId).map(call => call.contact),
    [calls, userId],
  )
}
