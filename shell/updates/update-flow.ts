// Finds and downloads updates, and installs them when the app quits.
import { existsSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { dirname } from 'node:path'
import { app, Notification } from 'electron'
import type { AppUpdater, UpdateCheckResult, UpdateDownloadedEvent } from 'electron-updater'
import type { UpdateQuitReason } from '../../bridge/updates'
import { leaveBreadcrumb, report } from '../crash-reports'
import { endRun, isRestartPlanned, planRestart } from '../life'
import { log } from '../log'
import { machine } from '../machine'
import { getMainWindow, mainWindowEvents, tellMainPage } from '../main-window'
import { askAndQuit } from '../quit-guard'
import { probeInstallEnvironment } from './install-environment'
import { isInstallPermissionMissing, reportMissingPermission } from './install-permission'
import { isDevelopment, obstacle } from './obstacle'
import { getAvailableChannels, getCurrentChannel, getDownloadAddress } from './release-channels'
import { isCorruptStagingError } from './staging-errors'
import { getRecords, recordUpdateAttempt } from './update-attempts'
import { toError, UpdateErrors } from './update-errors'
import { getUpdateRequirement, refreshUpdateRequirement } from './update-requirement'
import { isVersionLower, readVersion } from './versions'

/** The library has no timeouts of its own. */
const LONGEST_CHECK_MS = 30_000
const LONGEST_STANDSTILL_MS = 300_000
const FIRST_CHECK_AFTER_MS = 20_000
const LONGEST_UNPACKING_MS = 60_000

let updater: AppUpdater | undefined
let checking: Promise<void> | undefined
let download: { cancel: () => void; ended: Promise<unknown> } | undefined
let staged: UpdateDownloadedEvent | undefined
let isBlocked = false
let isSwitching = false
let isPermissionMissing = false
let isPermissionIgnored = false

const errors = new UpdateErrors({
  clear: clearStaging,
  checkAgain: () => requestUpdateCheck(),
  tell: (error, text) => offerAgain() || tellError(error, text),
  tellBlocked: (error, text) =>
    offerAgain() || tellMainPage('update:blocked', describe(error), text, getDownloadAddress()),
  report: (error, message, consecutiveUpdateErrors) =>
    report(error, { tags: { source: 'autoupdate' }, extra: { message, consecutiveUpdateErrors } }),
  note: (message, data) => leaveBreadcrumb('autoupdate', message, data),
})

// --- checking for updates ---------------------------------------------------------------------------------

/** Checks for updates after the app has started. */
export async function watchForUpdates(mainWindow: Promise<unknown>): Promise<void> {
  // A page that was unloaded can't unblock the checks any more.
  mainWindowEvents.on('pageGone', () => blockUpdateChecks(false))
  refreshUpdateRequirement({ refetch: false }).then(({ level }) => {
    if (level === 'required') requestUpdateCheck({ isRequirementKnown: true })
  })
  if (!(await mainWindow)) return
  setTimeout(async () => {
    await getAvailableChannels()
    requestUpdateCheck()
  }, FIRST_CHECK_AFTER_MS).unref()
}

export function blockUpdateChecks(isWanted: boolean): void {
  if (isWanted !== isBlocked) log(isWanted ? 'Updates blocked' : 'Updates unblocked')
  isBlocked = isWanted
}

export function isInstallPermissionKnownMissing(): boolean {
  return isPermissionMissing
}

interface CheckOptions {
  isRequirementKnown?: boolean
  /** Applies to all later checks, until the app quits. */
  ignoreInstallPermission?: boolean
  /** Whether the user has requested the check and expects a response. */
  isAskedFor?: boolean
}

/** Checks for updates, unless a check is already running or checks are blocked. */
export async function requestUpdateCheck(options: CheckOptions = {}): Promise<void> {
  if (options.ignoreInstallPermission && !isPermissionIgnored) {
    isPermissionIgnored = true
    log('Install permission check bypassed for this run')
    leaveBreadcrumb('autoupdate', 'install-permission-bypassed')
  }
  if (isBlocked || isSwitching || checking) {
    log('Update check refused: another one is under way, or somebody chooses a channel')
    return
  }
  errors.beginCheck()
  checking = runCheck(options).catch(error => {
    log(`Update check failed: ${error}`)
    errors.take(error)
  })
  await checking
  checking = undefined
}

async function runCheck({ isRequirementKnown, isAskedFor }: CheckOptions): Promise<void> {
  // The check starts with loading the list of channels, which can take a while.
  if (!obstacle) tellMainPage('update:checking')
  if (!isRequirementKnown) await refreshUpdateRequirement({ refetch: true })
  isPermissionMissing = !isPermissionIgnored && isInstallPermissionMissing()
  if (isPermissionMissing) {
    reportMissingPermission().then(isWantedAnyway => {
      if (isWantedAnyway) requestUpdateCheck({ ignoreInstallPermission: true, isAskedFor: true })
    })
    return
  }
  if (obstacle) {
    log(obstacle)
    if (isAskedFor) tellError(new Error(obstacle), '')
    return
  }
  if (staged && (await isStagedEnough(staged))) {
    log(`Update ${staged.version} already staged; not checking again`)
    leaveBreadcrumb('autoupdate', 'staged-update-kept', { version: staged.version })
    tellMainPage('update:downloaded', staged)
    return
  }
  await askLibrary()
}

/**
 * Returns whether the downloaded update is still the right one. On macOS the system has already unpacked it by now, and
 * another check would download it again.
 */
async function isStagedEnough({ version: stagedVersion }: UpdateDownloadedEvent): Promise<boolean> {
  if (machine.platform !== 'darwin' || stagedVersion !== getRecords().pendingVersion) return false
  const { level, minimumVersion } = await getUpdateRequirement()
  if (level !== 'required') return true
  return readVersion(stagedVersion) !== null && !isVersionLower(stagedVersion, minimumVersion)
}

async function askLibrary(): Promise<UpdateCheckResult | null> {
  const { configureFeed, createUpdater } = await import('./update-library')
  updater ??= hear(createUpdater())
  const asked = updater
  log(`Checking for auto updates on ${getCurrentChannel()}`)
  configureFeed(asked)
  const deadline = setTimeout(() => void asked.netSession.closeAllConnections(), LONGEST_CHECK_MS)
  try {
    const found = await asked.checkForUpdates()
    const result = found && { isUpdateAvailable: found.isUpdateAvailable, updateInfo: found.updateInfo }
    log(`Update check result: ${JSON.stringify(result)}`)
    // The library continues a running download, whatever this check has found.
    if (found?.downloadPromise) download ??= followDownload(found)
    return found
  } finally {
    clearTimeout(deadline)
  }
}

function followDownload({ downloadPromise, cancellationToken, updateInfo }: UpdateCheckResult) {
  const follow = async () => {
    try {
      await downloadPromise
      if (!isSwitching) notifyOfDownload(updateInfo.version)
    } catch (error) {
      if (!cancellationToken?.cancelled) errors.take(error)
    } finally {
      download = undefined
    }
  }
  return { cancel: () => cancellationToken?.cancel(), ended: follow() }
}

function notifyOfDownload(newVersion: string): void {
  if (!Notification.isSupported()) return
  new Notification({
    title: 'A new update is ready to install',
    body: `${app.name} version ${newVersion} has been downloaded and will be automatically installed on exit`,
  }).show()
}

// --- events of the library --------------------------------------------------------------------------------

function hear(loaded: AppUpdater): AppUpdater {
  let standstill: NodeJS.Timeout | undefined
  const watchDownload = (isRunning: boolean) => {
    clearInterval(standstill)
    if (!isRunning) return
    // This repeats: if the differential download fails, the library continues with the complete installer.
    standstill = setInterval(() => void loaded.netSession.closeAllConnections(), LONGEST_STANDSTILL_MS)
    standstill.unref()
  }
  if (isDevelopment) loaded.forceDevUpdateConfig = true
  loaded.on('checking-for-update', () => {
    leaveBreadcrumb('autoupdate', 'checking-for-update')
    tellMainPage('update:checking')
  })
  loaded.on('update-available', info => {
    log(`Update available: ${info.version}`)
    errors.endStreak()
    leaveBreadcrumb('autoupdate', 'update-available', { version: info.version })
    // The library is about to delete the earlier download.
    if (staged && staged.version !== info.version) forgetDownload()
    watchDownload(true)
    tellMainPage('update:available', info)
  })
  loaded.on('download-progress', progress => {
    watchDownload(true)
    showProgress(progress.percent / 100)
    tellMainPage('update:download-progress', progress)
  })
  loaded.on('update-downloaded', info => {
    watchDownload(false)
    log(`Update downloaded: ${info.version}`)
    errors.endStreak()
    // On macOS the system still has to unpack the update. If that fails, a new download would fail in the same way.
    if (machine.platform !== 'darwin') errors.allowRetry()
    leaveBreadcrumb('autoupdate', 'update-downloaded', { version: info.version })
    staged = info
    // After a channel switch, the user may still decide against the update.
    loaded.autoInstallOnAppQuit = !isSwitching && !isDevelopment
    getRecords().expect(info.version, dirname(info.downloadedFile))
    probeInstallEnvironment()
    showProgress(-1)
    tellMainPage('update:downloaded', info)
  })
  loaded.on('update-not-available', () => {
    errors.endStreak()
    errors.allowRetry()
    leaveBreadcrumb('autoupdate', 'update-not-available')
    // A release that was downloaded earlier has been withdrawn.
    forgetDownload()
    tellMainPage('update:not-available')
  })
  loaded.on('update-cancelled', () => {
    watchDownload(false)
    showProgress(-1)
  })
  loaded.on('error', (error, text) => {
    watchDownload(false)
    showProgress(-1)
    // macOS could not unpack the update, so it can't be installed and must not be offered again.
    if (machine.platform === 'darwin' && !checking) forgetDownload()
    errors.take(error, text)
  })
  return loaded
}

function showProgress(share: number): void {
  getMainWindow()?.setProgressBar(share)
}

/** Offers the downloaded update again, if a check for a newer one has failed. Returns whether there was one. */
function offerAgain(): boolean {
  if (!checking || !staged) return false
  tellMainPage('update:downloaded', staged)
  return true
}

function tellError(error: Error, text: string): void {
  tellMainPage('update:error', describe(error), text)
}

const describe = ({ name, message }: Error) => ({ name, message })

async function clearStaging(folder: string | undefined): Promise<void> {
  if (!folder) return
  try {
    await rm(folder, { recursive: true, force: true })
    forgetDownload()
    log(`Cleared update staging cache: ${folder}`)
  } catch (error) {
    log(`Failed to clear update staging cache: ${error}`)
  }
}

/** Handles an unhandled rejection if the updater has caused it. Returns whether it has. */
export function takeUpdateRejection(reason: unknown): boolean {
  const error = toError(reason)
  if (!isCorruptStagingError(error.message)) return false
  errors.take(error)
  return true
}

// --- installation -----------------------------------------------------------------------------------------

let isLeavingForInstaller = false

/** Installs the update and restarts the app, unless the user prefers to continue a call. */
export async function quitAndInstallUpdate(): Promise<void> {
  log('Requesting quit and install')
  if (staged && existsSync(staged.downloadedFile)) {
    await leaveForInstaller('restart_to_update')
    return
  }
  forgetDownload()
  tellError(new Error('The downloaded update has gone'), '')
}

async function leaveForInstaller(reason: UpdateQuitReason, prepare = () => {}): Promise<boolean> {
  return askAndQuit(() => {
    prepare()
    getRecords().setReason(reason)
    isLeavingForInstaller = true
  })
}

/** Decides, when the app quits, whether a downloaded update is installed. Records the attempt. */
export function settleUpdate(): void {
  // A restarted app would block the installer.
  if (isRestartPlanned() && !isLeavingForInstaller) forgetDownload()
  recordUpdateAttempt()
}

/**
 * Starts the installer and lets the library quit the app. This must be the last step of a run, because the installer
 * soon terminates the app. Returns false if there is nothing to install.
 */
export function startInstaller(): boolean {
  if (!isLeavingForInstaller || !updater) return false
  // If the installer can't start, the app must restart by itself.
  const startAgain = () => {
    planRestart()
    endRun()
  }
  updater.once('error', startAgain)
  // On macOS the library waits for the system to unpack the release, and would wait forever if that fails.
  setTimeout(startAgain, LONGEST_UNPACKING_MS)
  updater.quitAndInstall(true, true)
  return true
}

/** Prevents the installation of the downloaded update. */
function forgetDownload(): void {
  staged = undefined
  getRecords().forget()
  if (updater) updater.autoInstallOnAppQuit = false
}

// --- restarts and channel switches ------------------------------------------------------------------------

/**
 * Restarts the same version without asking. Drops a downloaded update, because its installer would terminate the
 * restarted app.
 */
export function restartAtOnce(): void {
  forgetDownload()
  planRestart()
  endRun('exit')
}

/** Restarts the same version, after asking whether a call may end. */
export function restart(prepare = () => {}): Promise<boolean> {
  return askAndQuit(() => {
    prepare()
    planRestart()
  })
}

/**
 * Downloads the release of the channel that `follow` selects, and restarts the app with it. If the channel has no other
 * release, restarts the same version. Rejects if that fails or the user declines, and then leaves no update to install.
 */
export async function restartIntoChannel(follow: () => void, save: () => void): Promise<void> {
  if (isSwitching) throw new Error('Another switch is under way')
  isSwitching = true
  try {
    await checking
    if (download) {
      download.cancel()
      // The library would continue to read the cancelled download.
      await updater?.netSession.closeAllConnections()
      await download?.ended
    }
    follow()
    errors.beginCheck()
    const found = await askLibrary()
    if (found?.isUpdateAvailable) {
      // The library has deleted the earlier download.
      forgetDownload()
      await found.downloadPromise
    }
    const isAgreed = found?.isUpdateAvailable
      ? await leaveForInstaller('channel_switch', save)
      : await restart(save)
    if (!isAgreed) throw new Error('You chose to go on with your call')
  } catch (error) {
    if (staged && !updater?.autoInstallOnAppQuit) forgetDownload()
    if (!errors.hasTaken(error)) tellError(toError(error), '')
    throw error
  } finally {
    isSwitching = false
  }
}
