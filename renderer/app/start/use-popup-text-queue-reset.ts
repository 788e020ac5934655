import { useEffect, useRef } from 'react'
import { getShellBridge } from '@/core/platform/platform'
import { useAuthentication } from '@/core/session/use-authentication'
import { useUserSession } from '@/core/session/use-user-session'

/**
 * Removes the texts from the popup after signing out or switching the PBX, because the next user or PBX must not show
 * them.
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
