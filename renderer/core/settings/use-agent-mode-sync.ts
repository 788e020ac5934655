import { useEffect } from 'react'
import { Logger } from '@/core/logging/logger'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { changeAppSettings, useAppSetting } from './stored-settings'

const logger = new Logger('useAgentModeSync')

/** Turns call-center agent mode off on a PBX that cannot hold the status of its agents. */
export function useAgentModeSync(): void {
  const isAgentMode = useAppSetting(settings => settings.callCenter.isEnabled)
  // No PBX is loaded before the choice of one and after a sign-out: that says nothing about agent statuses.
  const unfitPbxId = useAtomSlice(userSessionDataAtom, session =>
    session.pbx && !session.agentStatusesEnabled ? session.pbxId : undefined,
  )
  useEffect(() => {
    if (!isAgentMode || unfitPbxId === undefined) return
    logger.info(`Disabling Agent Mode because PBX ${unfitPbxId} doesn't support agent statuses`)
    changeAppSettings('callCenter', { isEnabled: false })
  }, [isAgentMode, unfitPbxId])
}
