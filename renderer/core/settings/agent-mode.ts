import { atom } from 'jotai'
import { userSessionDataAtom } from '../session/user-session-record'
import { appSettingsAtom } from './stored-settings'

/** Whether agent mode applies: the user has turned it on, and the current PBX has agent statuses. */
export const isAgentModeAtom = atom(
  get => get(appSettingsAtom).callCenter.isEnabled && Boolean(get(userSessionDataAtom).agentStatusesEnabled),
)
