// Starts the desktop app: first what must happen before Electron is ready, then the windows. Stops the services at the
// end.
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { app, protocol } from 'electron'
import { BUNDLE_SCHEME, handleBundleRequest } from './bundle'
import { enableContextMenu } from './context-menu'
import { reportUnhandledRejection, startCrashReports } from './crash-reports'
import { deskPhoneConnection } from './desk-phone-connection'
import { registerGeneralMessageHandlers } from './general-messages'
import {
  acceptsTesterSettings,
  appUserModelId,
  builtPagesFolder,
  deployment,
  isDebugMode,
  isTelemetryDisabled,
  partner,
  version,
} from './installation'
import { listenForAppLinks, registerSecondLaunchHandler } from './link-delivery'
import { restrictNavigation } from './links'
import { logToMainPage } from './log'
import { machine } from './machine'
import { getOrCreateMainWindow, mainWindowEvents, sendToMainWindow } from './main-window'
import { setSignedInMenuItemsEnabled, showMenu } from './menus'
import { startPopupPositioning } from './popup-window'
import { guardQuit, guardSystemShutdown, handlePreventedUnload } from './quit-guard'
import { unregisterAllShortcuts } from './shortcuts'
import { enterShutdownStage, hasReachedShutdownStage, quitOrRestart } from './shutdown'
import { showStartupMessage } from './startup-message-box'
import {
  handleRollbackCommandLineOption,
  registerProductionChannelShortcut,
} from './updates/emergency-rollback'
import { reportIncompleteInstallation } from './updates/install-integrity'
import { getCurrentChannel, refetchChannelList } from './updates/release-channels'
import { getUpdateRecordStore } from './updates/update-attempts'
import {
  checkForUpdatesAfterStart,
  handleRejectionIfFromUpdater,
  isInstallerRunning,
  keepOrDiscardUpdateOnQuit,
  quitForInstallerIfRequested,
} from './updates/update-flow'
import { registerUpdateMessageHandlers } from './updates/update-messages'
import { composeUserAgent, formatVersion } from './version-texts'
import { registerVariableHandlers, sharedVariableStore } from './window-variables'

/** On Windows, the installer of an update terminates the app about a second after its start. */
const DESK_PHONE_STOP_TIMEOUT_MS = { usual: 2_000, beforeInstaller: 300 }

listenForAppLinks()
registerGeneralMessageHandlers()
registerUpdateMessageHandlers()
app.on('before-quit', guardQuit)
mainWindowEvents.on('sessionEnding', guardSystemShutdown)
app.on('web-contents-created', (_event, page) => {
  restrictNavigation(page)
  enableContextMenu(page)
  page.on('will-prevent-unload', event => handlePreventedUnload(event, page))
})

setDataFolder()
if (!isTelemetryDisabled()) {
  startCrashReports({
    endpoint: deployment.crashReports[app.isPackaged ? 'production' : 'development'],
    version,
    channel: getCurrentChannel(),
    partner,
    isDevelopment: !app.isPackaged,
  })
}
process.on(
  'unhandledRejection',
  reason => handleRejectionIfFromUpdater(reason) || reportUnhandledRejection(reason),
)
protocol.registerSchemesAsPrivileged([
  { scheme: BUNDLE_SCHEME, privileges: { secure: true, standard: true } },
])

// Electron ties this lock to the data folder, so each partner's edition has its own.
if (app.requestSingleInstanceLock()) {
  registerSecondLaunchHandler()
  // This function only exists on Windows.
  if (machine.platform === 'win32') app.setAppUserModelId(appUserModelId)
  app.on('window-all-closed', () => app.quit())
  app.on('will-quit', stopServices)
  app.whenReady().then(start)
} else {
  app.quit()
}

/**
 * Sets the data folder. Each partner's edition has its own, and for a build for testers, the environment may set one.
 */
function setDataFolder(): void {
  const testFolder = acceptsTesterSettings ? process.env.VANTRI_E2E_USER_DATA_DIR : ''
  const partnerFolder = partner && join(app.getPath('appData'), `Vantri Vavov - ${partner}`)
  const folder = testFolder || partnerFolder
  if (!folder) return
  mkdirSync(folder, { recursive: true })
  app.setPath('userData', folder)
  logToMainPage(`Set user data directory: ${folder}`)
}

async function start(): Promise<void> {
  refetchChannelList()
  handleRollbackCommandLineOption()
  const channel = getCurrentChannel()
  app.userAgentFallback = composeUserAgent(
    { name: app.name, version: formatVersion(version, channel) },
    process.versions.electron,
  )
  registerProductionChannelShortcut()
  getUpdateRecordStore()
  reportIncompleteInstallation()
  registerVariableHandlers()
  showMenu()
  showStartupMessage()
  protocol.handle(BUNDLE_SCHEME, ({ url }) =>
    handleBundleRequest(url, { root: builtPagesFolder, isVerbose: isDebugMode }),
  )
  logToMainPage(`App version: ${version}`)
  startPopupPositioning()
  mainWindowEvents.on('pageUnloaded', () => {
    sharedVariableStore.resetMainPageValues()
    setSignedInMenuItemsEnabled(false)
  })
  mainWindowEvents.on('loaded', () => setTimeout(requestSettings, 500))
  const mainWindow = getOrCreateMainWindow()
  checkForUpdatesAfterStart(mainWindow)
  if (await mainWindow) deskPhoneConnection.start()
}

/** Requests the settings of the popup and of the hotkey, which the page stores and the shell applies. */
function requestSettings(): void {
  sendToMainWindow('popup-settings')
  sendToMainWindow('global-copy-number-hotkey')
}

/**
 * Stops all services before the app quits. Electron doesn't wait for asynchronous handlers, so this one cancels the
 * quit and quits again at the end.
 */
async function stopServices(event: { preventDefault(): void }): Promise<void> {
  if (hasReachedShutdownStage('stopped')) return
  event.preventDefault()
  if (hasReachedShutdownStage('stoppingServices')) return
  enterShutdownStage('stoppingServices')
  try {
    unregisterAllShortcuts()
    const timeoutMs = DESK_PHONE_STOP_TIMEOUT_MS[isInstallerRunning() ? 'beforeInstaller' : 'usual']
    await Promise.race([deskPhoneConnection.stop(), pause(timeoutMs)])
  } finally {
    enterShutdownStage('stopped')
    keepOrDiscardUpdateOnQuit()
    if (!quitForInstallerIfRequested()) quitOrRestart()
  }
}
