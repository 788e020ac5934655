// Handles the messages of the pages about updates and release channels.
import { onNotice, onRequest } from '../messages'
import { fetchChangelogHistory, fetchCurrentChangelog } from './changelog'
import { switchChannel, switchChannelWithUpdate } from './channel-switch'
import { helpUrl } from './install-permission'
import {
  describeChannelForDebugging,
  describeUpdater,
  getAvailableChannels,
  getBuildChannel,
  getCurrentChannel,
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

export function serveUpdates(): void {
  onNotice('updates:check', () => requestUpdateCheck({ isAskedFor: true }))
  onNotice('updates:check-ignoring-install-permission', () =>
    requestUpdateCheck({ isAskedFor: true, ignoreInstallPermission: true }),
  )
  onNotice('updates:quit-and-install', quitAndInstallUpdate)
  onNotice('updates:block', () => blockUpdateChecks(true))
  onNotice('updates:unblock', () => blockUpdateChecks(false))
  onRequest('updates:get-last-outcome', () => getRecords().takeOutcome())
  onRequest('updates:get-requirement', getUpdateRequirement)
  onRequest('updates:get-install-permission', () => ({ missing: isInstallPermissionKnownMissing(), helpUrl }))

  onRequest('channels:get-current', getCurrentChannel)
  onRequest('channels:get-build-env', getBuildChannel)
  onRequest('channels:get-available', getAvailableChannels)
  onRequest('channels:switch', switchChannel)
  onRequest('channels:switch-with-update', switchChannelWithUpdate)
  onRequest('channels:restart-app', async () => void (await restart()))
  onRequest('channels:get-updater-status', describeUpdater)
  onRequest('channels:validate', validateChannel)
  onRequest('channels:get-version', async name => (await validateChannel(name)).version)
  onRequest('channels:get-debug-info', describeChannelForDebugging)

  onRequest('changelog:fetch-history', fetchChangelogHistory)
  onRequest('changelog:fetch-for-viewing', fetchCurrentChangelog)
}
