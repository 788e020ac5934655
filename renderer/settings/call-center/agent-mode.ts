import { setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { logOutOfQueues } from '@/people/agent-queue/queue-logout'
import { showQueueStatusErrorDialog } from '@/people/agent-queue/queue-status-error-dialog'
import { findOwnAgents } from '@/telephony/agent-queue/own-agents'

/**
 * Agents have a status in place of do-not-disturb. Changing the mode ends the old state on all PBXs, which would
 * otherwise stay on without being visible.
 */
export function setAgentModeEnabled(isEnabled: boolean): void {
  if (isEnabled) setDoNotDisturb()
  else {
    for (const search of findOwnAgents()) {
      void search.then(agent => agent && logOutOfQueues(agent), showQueueStatusErrorDialog)
    }
  }
  changeAppSettings('callCenter', { isEnabled })
}
