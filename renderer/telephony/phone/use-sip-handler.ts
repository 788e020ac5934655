import { useEffect } from 'react'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { updateTrackedLineDetails } from '@/core/settings/tracked-lines-and-lots'
import { startPhone } from './phone'
import { useAllPbxLines } from './use-phone-endpoint'

/**
 * Runs the softphone of this window. `audioElementId` is the id of the element that plays the calls. Must be mounted
 * once.
 */
export function useSipHandler(audioElementId: string): void {
  const api = useApi()
  const extensionId = useUserSession(session => session.currentUserExtension?.id)
  const pbxId = useUserSession(session => session.pbxId)
  // The names of extensions must be loaded before the first call.
  const lines = useAllPbxLines()
  useEffect(() => updateTrackedLineDetails(pbxId, lines), [pbxId, lines])
  useEffect(() => {
    if (extensionId === undefined) return
    return startPhone({ api, extensionId, audioElementId })
  }, [api, extensionId, audioElementId])
}
