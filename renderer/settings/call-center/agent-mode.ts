import { getDefaultStore } from 'jotai'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { logOutOfQueues } from '@/people/agent-queue/queue-logout'

/**
 * Agents have a status in place of do-not-disturb. Changing the mode ends the old state, which would otherwise stay
 * on without being visible.
 */
export function setAgentModeEnabled(isEnabled: boolean): void {
  if (isEnabled) setDoNotDisturb()
  else {
    const { currentUserExtension: extension, pbx } = getDefaultStore().get(userSessionDataAtom)
    if (pbx && extension) void logOutOfQueues({ pbx, extension })
  }
  changeAppSettings('callCenter', { isEnabled })
}
