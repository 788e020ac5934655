// Handles the messages of the pages about updates and release channels.
import { registerMessageHandler, registerRequestHandler } from '../messages'
import { fetchChangelogHistory, fetchRunningVersionChangelog } from './changelog'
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
import { getUpdateRecordStore } from './update-attempts'
import {
  blockUpdateChecks,
  confirmAndRestartSameVersion,
  quitAndInstallUpdate,
  requestUpdateCheck,
  wasInstallPermissionMissingAtLastCheck,
} from './update-flow'
import { getUpdateRequirement } from './update-requirement'

export function registerUpdateMessageHandlers(): void {
  registerMessageHandler('updates:check', () => requestUpdateCheck({ isRequestedByUser: true }))
  registerMessageHandler('updates:check-ignoring-install-permission', () =>
    requestUpdateCheck({ isRequestedByUser: true, ignoreInstallPermission: true }),
  )
  registerMessageHandler('updates:quit-and-install', quitAndInstallUpdate)
  registerMessageHandler('updates:block', () => blockUpdateChecks(true))
  registerMessageHandler('updates:unblock', () => blockUpdateChecks(false))
  registerRequestHandler('updates:get-last-outcome', () => getUpdateRecordStore().consumeOutcome())
  registerRequestHandler('updates:get-requirement', getUpdateRequirement)
  registerRequestHandler('updates:get-install-permission', () => ({
    missing: wasInstallPermissionMissingAtLastCheck(),
    helpUrl,
  }))

  registerRequestHandler('channels:get-current', getCurrentChannel)
  registerRequestHandler('channels:get-build-env', getBuildChannel)
  registerRequestHandler('channels:get-available', getAvailableChannels)
  registerRequestHandler('channels:switch', switchChannel)
  registerRequestHandler('channels:switch-with-update', switchChannelWithUpdate)
  registerRequestHandler('channels:restart-app', async () => void (await confirmAndRestartSameVersion()))
  registerRequestHandler('channels:get-updater-status', getUpdaterStatus)
  registerRequestHandler('channels:validate', validateChannel)
  registerRequestHandler('channels:get-version', async name => (await validateChannel(name)).version)
  registerRequestHandler('channels:get-debug-info', getChannelDebugInfo)

  registerRequestHandler('changelog:fetch-history', fetchChangelogHistory)
  registerRequestHandler('changelog:fetch-for-viewing', fetchRunningVersionChangelog)
}
