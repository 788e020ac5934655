import { useCallback } from 'react'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { type AdministratorLevel, hasRole, type PortalLevel } from './roles'
import { userSessionDataAtom } from './user-session-record'

/** Returns a function that checks whether the signed-in user has a role. */
export function useHasRole(): (required: AdministratorLevel | PortalLevel) => boolean {
  const userRoles = useAtomSlice(userSessionDataAtom, session => session.userRoles)
  return useCallback(required => hasRole(userRoles, required), [userRoles])
}
