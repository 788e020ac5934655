// Switches the app to another release channel.
import type { ChannelSwitchResult } from '../../bridge/updates'
import { logToMainPage } from '../log'
import {
  findChannelByName,
  getCurrentChannel,
  saveChannel,
  selectChannel,
  validateChannel,
} from './release-channels'
import { restartIntoChannel } from './update-flow'

/** Stores the channel, which takes effect at the next start. */
export function switchChannel(name: string): ChannelSwitchResult {
  if (name === getCurrentChannel()) return { success: true, needsRestart: false }
  if (!findChannelByName(name)) return { success: false, error: `Invalid channel: ${name}` }
  selectChannel(name)
  saveChannel()
  logToMainPage(`Channel switched to ${name}, restart required`)
  return { success: true, needsRestart: true }
}

/** Installs the release of the channel and restarts the app. Keeps the former channel if that fails. */
export async function switchChannelWithUpdate(name: string): Promise<ChannelSwitchResult> {
  const previousChannel = getCurrentChannel()
  try {
    if (!(await validateChannel(name)).exists) throw new Error('Channel not available or has no releases')
    await restartIntoChannel(() => selectChannel(name), saveChannel)
    return { success: true }
  } catch (error) {
    selectChannel(previousChannel)
    logToMainPage(`Failed to switch channel with update: ${error}`)
    return { success: false, error: (error instanceof Error && error.message) || 'Unknown error' }
  }
}
