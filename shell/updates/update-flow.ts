// How an update comes: it is looked for, fetched, and installed when the app ends.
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

/** The library itself waits for ever. */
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

// --- looking for one --------------------------------------------------------------------------------------

/** From the start of the app on. */
export async function watchForUpdates(mainWindow: Promise<unknown>): Promise<void> {
  // A page that has gone can't end what it has begun.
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
  /** From now on, until the app ends. */
  ignoreInstallPermission?: boolean
  /** Somebody waits for an answer. */
  isAskedFor?: boolean
}

/** One at a time; another one meanwhile is dropped. */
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
  // It begins with a look at the list of channels, for which a slow bucket takes its time.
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

/** A Mac has it ready by then, and would fetch it once more. */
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
    // It goes on with the download that runs, whatever it has found.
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

// --- what the library tells -------------------------------------------------------------------------------

function hear(loaded: AppUpdater): AppUpdater {
  let standstill: NodeJS.Timeout | undefined
  const watchDownload = (isRunning: boolean) => {
    clearInterval(standstill)
    if (!isRunning) return
    // Again and again: where the changes alone can't be had, the library asks for the whole installer.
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
    // The library is about to throw the earlier one away.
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
    // A Mac has yet to unpack it. Where that fails, it would do so again and again.
    if (machine.platform !== 'darwin') errors.allowRetry()
    leaveBreadcrumb('autoupdate', 'update-downloaded', { version: info.version })
    staged = info
    // What a switch of the channel has fetched may yet be refused.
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
    // What was downloaded before has been taken back since.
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
    // What a Mac couldn't unpack can't be installed, and isn't to be offered again.
    if (machine.platform === 'darwin' && !checking) forgetDownload()
    errors.take(error, text)
  })
  return loaded
}

function showProgress(share: number): void {
  getMainWindow()?.setProgressBar(share)
}

/** A release that is ready can be installed, even if nobody answers whether there is a newer one. */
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

/** For rejections that nobody handled: true when it was the update's. */
export function takeUpdateRejection(reason: unknown): boolean {
  const error = toError(reason)
  if (!isCorruptStagingError(error.message)) return false
  errors.take(error)
  return true
}

// --- installing it ----------------------------------------------------------------------------------------

let isLeavingForInstaller = false

/** Restarts into the update; the app goes on when somebody would rather finish a call. */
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

/** Decides at the end of the app whether a downloaded update is installed, and records the attempt. */
export function settleUpdate(): void {
  // A restarted app would be in the installer's way.
  if (isRestartPlanned() && !isLeavingForInstaller) forgetDownload()
  recordUpdateAttempt()
}

/**
 * The last thing that the app does: an installer soon ends it by force. False when there is none to start; else the
 * library quits the app.
 */
export function startInstaller(): boolean {
  if (!isLeavingForInstaller || !updater) return false
  // Nobody else would start the app again.
  const startAgain = () => {
    planRestart()
    endRun()
  }
  updater.once('error', startAgain)
  // On a Mac the library waits until the release is unpacked, however that ends.
  setTimeout(startAgain, LONGEST_UNPACKING_MS)
  updater.quitAndInstall(true, true)
  return true
}

/** Whatever was downloaded is no longer installed by itself. */
function forgetDownload(): void {
  staged = undefined
  getRecords().forget()
  if (updater) updater.autoInstallOnAppQuit = false
}

// --- for another release channel --------------------------------------------------------------------------

/** Starts the same version again at once. An installer would end that one. */
export function restartAtOnce(): void {
  forgetDownload()
  planRestart()
  endRun('exit')
}

/** The same, but asks whether a call may end. */
export function restart(prepare = () => {}): Promise<boolean> {
  return askAndQuit(() => {
    prepare()
    planRestart()
  })
}

/**
 * Fetches the release of the channel that `follow` turns to, and restarts into it, or into the same version where the
 * channel has no other. Fails, with nothing left to install, when that can't be or isn't wanted.
 */
export async function restartIntoChannel(follow: () => void, save: () => void): Promise<void> {
  if (isSwitching) throw new Error('Another switch is under way')
  isSwitching = true
  try {
    await checking
    if (download) {
      download.cancel()
      // The library would go on reading what nobody wants.
      await updater?.netSession.closeAllConnections()
      await download?.ended
    }
    follow()
    errors.beginCheck()
    const found = await askLibrary()
    if (found?.isUpdateAvailable) {
      // The library has thrown the earlier download away.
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
