import { useEffect, useState } from 'react'
import {
  getPartnerId,
  hasShellPartnerId,
  type PartnerKey,
  resolvePartnerKey,
} from '@/core/session/partner-key'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useAtomSlice } from '@/core/storage/atom-slice'

/** Returns the partner of the installed edition, or else that of the PBX. */
export function usePartnerKey(): PartnerKey {
  const buildPartnerId = useBuildPartnerId()
  const pbxPartnerKey = useAtomSlice(userSessionDataAtom, session => session.pbx?.partner?.key)
  return resolvePartnerKey(buildPartnerId, pbxPartnerKey)
}

/** Returns null until the shell has responded, and an empty string in the standard edition and in a browser. */
export function useBuildPartnerId(): string | null {
  const [partnerId, setPartnerId] = useState(() => (hasShellPartnerId() ? null : ''))
  useEffect(() => {
    if (!hasShellPartnerId()) return
    let isMounted = true
    getPartnerId().then(id => isMounted && setPartnerId(id))
    return () => {
      isMounted = false
    }
  }, [])
  return partnerId
}
