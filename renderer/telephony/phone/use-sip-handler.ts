import { useEffect } from 'react'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'
import { followRenamedLines } from '@/core/settings/pbx-settings'
import { startPhone } from './phone'
import { useLines } from './use-phone-endpoint'

/** Runs the softphone of this window; `audioElementId` names the element that plays its calls. Mounted once. */
export function useSipHandler(audioElementId: string): void {
  const api = useApi()
  const extensionId = useUserSession(session => session.currentUserExtension?.id)
  const pbxId = useUserSession(session => session.pbxId)
  // So that the first call to a colleague has a name too.
  const lines = useLines()
  useEffect(() => followRenamedLines(pbxId, lines), [pbxId, lines])
  useEffect(() => {
    if (extensionId === undefined) return
    return startPhone({ api, extensionId, audioElementId })
  }, [api, extensionId, audioElementId])
}
