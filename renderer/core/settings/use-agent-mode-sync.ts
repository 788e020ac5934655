import { useEffect } from 'react'
import { Logger } from '@/core/logging/logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { changeAppSettings, useAppSetting } from './stored-settings'

const logger = new Logger('useAgentModeSync')

/** Turns agent mode off on a PBX that doesn't support agent statuses. */
export function useAgentModeSync(): void {
  const isAgentMode = useAppSetting(settings => settings.callCenter.isEnabled)
  // Without a loaded PBX (before the selection and after a sign-out), it is unknown whether agent statuses are
  // supported.
  const unsupportedPbxId = useAtomSlice(userSessionDataAtom, session =>
    session.pbx && !session.agentStatusesEnabled ? session.pbxId : undefined,
  )
  useEffect(() => {
    if (!isAgentMode || unsupportedPbxId === undefined) return
    logger.info(`Disabling Agent Mode because PBX ${unsupportedPbxId} doesn't support agent statuses`)
    changeAppSettings('callCenter', { isEnabled: false })
  }, [isAgentMode, unsupportedPbxId])
}
