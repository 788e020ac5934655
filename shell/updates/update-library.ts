// Configures the library that finds, downloads and installs updates. It is large, so `update-flow.ts` loads this file
// with the first check.
import { createRequire } from 'node:module'
import { type AppUpdater, MacUpdater, NsisUpdater } from 'electron-updater'
import type { ReleaseChannel } from '../../bridge/updates'
import { deployment, getTesterSettings, version } from '../installation'
import { logToMainPage } from '../log'
import { machine } from '../machine'
import { getUpdateFeed, updateBucketName } from './bucket'
import { findChannelByName, getBuildChannel, getCurrentChannel } from './release-channels'

export function createUpdater(): AppUpdater {
  const updater = machine.platform === 'darwin' ? new MacUpdater() : new NsisUpdater()
  const write = (message: unknown) => logToMainPage(String(message))
  updater.logger = { info: write, warn: write, error: write }
  // Nothing may be installed automatically before a release of the current channel was downloaded.
  updater.autoInstallOnAppQuit = false
  updater.allowDowngrade = true
  updater.disableWebInstaller = true
  if (updater instanceof MacUpdater) {
    // Otherwise the library would install what macOS has unpacked before, possibly a release of the former channel.
    updater.on('update-downloaded', () => Reflect.set(updater, 'squirrelDownloadedUpdate', false))
  }
  const { signatureCheck } = deployment.updates
  if (signatureCheck && updater instanceof NsisUpdater) {
    updater.verifyUpdateCodeSignature = createRequire(import.meta.url)(signatureCheck)
  }
  return updater
}

/** Points the library to the releases of the current channel. */
export function configureFeed(updater: AppUpdater): void {
  const { updateFeedUrl } = getTesterSettings()
  if (updateFeedUrl) {
    updater.setFeedURL(updateFeedUrl)
    return
  }
  const name = getCurrentChannel()
  const channel = findChannelByName(name)
  const feed = channel && getUpdateFeed(channel.s3Path)
  if (!feed) {
    logToMainPage(`Invalid channel for updates: ${name}`)
    return
  }
  updater.setFeedURL(feed)
  logConfiguration(updater, channel)
}

/** Support uses these lines to see which releases an app can find. */
function logConfiguration(updater: AppUpdater, { name, displayName, s3Path }: ReleaseChannel): void {
  const lines = [
    '=== AutoUpdater Verification ===',
    `Current app version: ${version}`,
    `Build type (from package.json): ${getBuildChannel()}`,
    `Active channel (from settings): ${displayName} (${name})`,
    `S3 bucket: ${updateBucketName}`,
    `S3 path: ${s3Path}`,
    `Allow downgrade: ${updater.allowDowngrade}`,
    `Auto download: ${updater.autoDownload}`,
    `Auto install on quit: ${updater.autoInstallOnAppQuit}`,
    '='.repeat(31),
  ]
  for (const line of lines) logToMainPage(line)
}
