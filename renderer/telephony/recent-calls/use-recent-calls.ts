import { useEffect, useMemo } from 'react'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { adoptFormerRecentCalls, type CalledContact, recentCallsAtom } from './recent-calls'

/** Whom the user has called last on this PBX, the latest first. */
export function useRecentContacts(pbxId: number | undefined): CalledContact[] {
  const calls = useAtomSlice(recentCallsAtom, all => (pbxId === undefined ? undefined : all.get(pbxId)))
  useEffect(() => {
    if (pbxId !== undefined) adoptFormerRecentCalls(pbxId)
  }, [pbxId])
  return useMemo(() => calls?.map(call => call.contact) ?? [], [calls])
}
