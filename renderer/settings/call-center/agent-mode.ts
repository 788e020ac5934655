import { getDefaultStore } from 'jotai'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { logOutOfQueues } from '@/people/agent-queue/queue-logout'

/** An agent's own status takes the place of do-not-disturb: neither stays on where nobody sees it. */
export function changeAgentMode(isEnabled: boolean): void {
  if (isEnabled) setDoNotDisturb()
  else {
    const { currentUserExtension: extension, pbx } = getDefaultStore().get(userSessionDataAtom)
    if (pbx && extension) void logOutOfQueues({ pbx, extension })
  }
  changeAppSettings('callCenter', { isEnabled })
}
