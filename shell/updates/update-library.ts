// The library that finds, fetches and starts installers. It is large: update-flow.ts loads this file with the first
// check.
import { createRequire } from 'node:module'
import { type AppUpdater, MacUpdater, NsisUpdater } from 'electron-updater'
import type { ReleaseChannel } from '../../bridge/updates'
import { deployment, testSettings, version } from '../installation'
import { log } from '../log'
import { machine } from '../machine'
import { bucket, describeFeed } from './bucket'
import { findChannel, getBuildChannel, getCurrentChannel } from './release-channels'

export function createUpdater(): AppUpdater {
  const updater = machine.platform === 'darwin' ? new MacUpdater() : new NsisUpdater()
  const write = (message: unknown) => log(String(message))
  updater.logger = { info: write, warn: write, error: write }
  // Until a release of the followed channel has come, there is nothing that may be installed unasked.
  updater.autoInstallOnAppQuit = false
  updater.allowDowngrade = true
  updater.disableWebInstaller = true
  if (updater instanceof MacUpdater) {
    // It would else install what the system has unpacked before, be it of the channel that was just left.
    updater.on('update-downloaded', () => Reflect.set(updater, 'squirrelDownloadedUpdate', false))
  }
  const { signatureCheck } = deployment.updates
  if (signatureCheck && updater instanceof NsisUpdater) {
    updater.verifyUpdateCodeSignature = createRequire(import.meta.url)(signatureCheck)
  }
  return updater
}

/** Leads the library to the releases of the followed channel. */
export function configureFeed(updater: AppUpdater): void {
  const { updateFeedUrl } = testSettings()
  if (updateFeedUrl) {
    updater.setFeedURL(updateFeedUrl)
    return
  }
  const name = getCurrentChannel()
  const channel = findChannel(name)
  const feed = channel && describeFeed(channel.s3Path)
  if (!feed) {
    log(`Invalid channel for updates: ${name}`)
    return
  }
  updater.setFeedURL(feed)
  logConfiguration(updater, channel)
}

/** Support reads from these lines which releases an app can find. */
function logConfiguration(updater: AppUpdater, { name, displayName, s3Path }: ReleaseChannel): void {
  const lines = [
    '=== AutoUpdater Verification ===',
    `Current app version: ${version}`,
    `Build type (from package.json): ${getBuildChannel()}`,
    `Active channel (from settings): ${displayName} (${name})`,
    `S3 bucket: ${bucket}`,
    `S3 path: ${s3Path}`,
    `Allow downgrade: ${updater.allowDowngrade}`,
    `Auto download: ${updater.autoDownload}`,
    `Auto install on quit: ${updater.autoInstallOnAppQuit}`,
    '='.repeat(31),
  ]
  for (const line of lines) log(line)
}
