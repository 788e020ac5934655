import { useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { updateTrackedLineDetails } from '@/core/settings/tracked-lines-and-lots'
import { hasSoftphoneCallAtom } from '../calls/call-list'
import { startPhone } from './phone'
import { useAllPbxLines } from './use-phone-endpoint'

/**
 * Runs the softphone of this window. `audioElementId` is the id of the element that plays the calls. Must be mounted
 * once.
 */
export function useSipHandler(audioElementId: string): void {
  const api = useApi()
  const selectedLineId = useUserSession(session => session.currentUserExtension?.id)
  const isOnCall = useAtomValue(hasSoftphoneCallAtom)
  const [extensionId, setExtensionId] = useState(selectedLineId)
  // An administrator may give the line to a colleague during a call, which another line would end.
  if (!isOnCall && extensionId !== selectedLineId) setExtensionId(selectedLineId)
  const pbxId = useUserSession(session => session.pbxId)
  // The names of extensions must be loaded before the first call.
  const lines = useAllPbxLines()
  useEffect(() => updateTrackedLineDetails(pbxId, lines), [pbxId, lines])
  useEffect(() => {
    if (extensionId === undefined) return
    return startPhone({ api, extensionId, audioElementId })
  }, [api, extensionId, audioElementId])
}
