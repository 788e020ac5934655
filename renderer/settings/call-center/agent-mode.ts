import { setDoNotDisturb } from '@/core/settings/do-not-disturb'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { logOutOfAllQueues } from '@/people/agent-queue/queue-logout'

/**
 * Agents have a status in place of do-not-disturb. Changing the mode ends the old state on all PBXs, which would
 * otherwise stay on without being visible.
 */
export function setAgentModeEnabled(isEnabled: boolean): void {
  changeAppSettings('callCenter', { isEnabled })
  if (isEnabled) setDoNotDisturb()
  else void leaveQueues()
}

/** Turns the mode on again if the user is still in a queue. Otherwise there would be no button to leave it. */
async function leaveQueues(): Promise<void> {
  if (!(await logOutOfAllQueues())) changeAppSettings('callCenter', { isEnabled: true })
}
