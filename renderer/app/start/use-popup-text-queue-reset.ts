import { useEffect, useRef } from 'react'
import { getShellBridge } from '@/core/platform/platform'
import { useAuthentication } from '@/core/session/use-authentication'
import { useUserSession } from '@/core/session/use-user-session'

/**
 * Removes the texts from the popup after the user has signed out or switched the PBX, because they belong to the
 * previous user or PBX.
 */
export function usePopupTextQueueReset(): void {
  const { isUserLoggedIn } = useAuthentication()
  const pbxId = useUserSession(session => session.pbxId)
  const lastPbxId = useRef(pbxId)
  useEffect(() => {
    const hasSwitchedPbx = lastPbxId.current !== undefined && lastPbxId.current !== pbxId
    lastPbxId.current = pbxId
    if (!isUserLoggedIn || hasSwitchedPbx) getShellBridge()?.sharedVariables.setValue('MessageQueue', [])
  }, [isUserLoggedIn, pbxId])
}
