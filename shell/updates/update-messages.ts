// Handles the messages of the pages about updates and release channels.
import { handleMessage, handleRequest } from '../messages'
import { fetchChangelogHistory, fetchCurrentChangelog } from './changelog'
import { switchChannel, switchChannelWithUpdate } from './channel-switch'
import { helpUrl } from './install-permission'
import {
  getAvailableChannels,
  getBuildChannel,
  getChannelDebugInfo,
  getCurrentChannel,
  getUpdaterStatus,
  validateChannel,
} from './release-channels'
import { getRecords } from './update-attempts'
import {
  blockUpdateChecks,
  isInstallPermissionKnownMissing,
  quitAndInstallUpdate,
  requestUpdateCheck,
  restart,
} from './update-flow'
import { getUpdateRequirement } from './update-requirement'

export function handleUpdateMessages(): void {
  handleMessage('updates:check', () => requestUpdateCheck({ isAskedFor: true }))
  handleMessage('updates:check-ignoring-install-permission', () =>
    requestUpdateCheck({ isAskedFor: true, ignoreInstallPermission: true }),
  )
  handleMessage('updates:quit-and-install', quitAndInstallUpdate)
  handleMessage('updates:block', () => blockUpdateChecks(true))
  handleMessage('updates:unblock', () => blockUpdateChecks(false))
  handleRequest('updates:get-last-outcome', () => getRecords().takeOutcome())
  handleRequest('updates:get-requirement', getUpdateRequirement)
  handleRequest('updates:get-install-permission', () => ({
    missing: isInstallPermissionKnownMissing(),
    helpUrl,
  }))

  handleRequest('channels:get-current', getCurrentChannel)
  handleRequest('channels:get-build-env', getBuildChannel)
  handleRequest('channels:get-available', getAvailableChannels)
  handleRequest('channels:switch', switchChannel)
  handleRequest('channels:switch-with-update', switchChannelWithUpdate)
  handleRequest('channels:restart-app', async () => void (await restart()))
  handleRequest('channels:get-updater-status', getUpdaterStatus)
  handleRequest('channels:validate', validateChannel)
  handleRequest('channels:get-version', async name => (await validateChannel(name)).version)
  handleRequest('channels:get-debug-info', getChannelDebugInfo)

  handleRequest('changelog:fetch-history', fetchChangelogHistory)
  handleRequest('changelog:fetch-for-viewing', fetchCurrentChangelog)
}
