// The window that shows the whole app. Closing it quits the app.
import { EventEmitter } from 'node:events'
import { app, type BrowserWindow, type WebContents } from 'electron'
import type { MessageToPageName, MessageToPageValues } from '../bridge/all-messages'
import { getWebAppOrigin, withAllowOriginHeader } from './api-origin'
import { reportWarning } from './crash-reports'
import { deployment, isDebugMode, pageOrigin } from './installation'
import { logToMainPage, setLogTarget } from './log'
import { machine } from './machine'
import { sendToPage } from './messages'
import { isMicrophoneDenied, requestMicrophonePermission } from './microphone'
import { isQuitting } from './shutdown'
import { createWindow, waitForPageLoad } from './windows'

interface MainWindowEvents {
  /** The page has been unloaded: by navigation, a reload or a crash. */
  pageUnloaded: []
  loaded: []
  moved: []
  /** The system is about to shut down or to sign the user out. */
  sessionEnding: [event: { preventDefault(): void }]
}

export const mainWindowEvents = new EventEmitter<MainWindowEvents>()

let mainWindow: BrowserWindow | undefined

export function getMainWindow(): BrowserWindow | undefined {
  return mainWindow
}

export function sendToMainWindow<Name extends MessageToPageName>(
  name: Name,
  ...values: MessageToPageValues<Name>
): void {
  sendToPage(mainWindow?.webContents, name, ...values)
}

/**
 * Returns the main window. Creates it if necessary, and then waits until its page has loaded. Returns `undefined`
 * before the app is ready, and while it is quitting.
 */
export async function getOrCreateMainWindow(): Promise<BrowserWindow | undefined> {
  if (mainWindow) return mainWindow
  if (isQuitting() || !app.isReady()) return undefined
  const window = createWindow('main', {
    width: 1280,
    height: 720,
    minWidth: 500,
    minHeight: 300,
    title: 'Vantri Vavov',
  })
  mainWindow = window
  watchWindow(window)
  watchPage(window.webContents)
  const load = window.loadURL(pageOrigin)
  requestMicrophonePermission()
  await waitForPageLoad(load, window)
  if (window.isDestroyed()) return undefined
  if (isDebugMode) window.webContents.openDevTools()
  return window
}

function watchWindow(window: BrowserWindow): void {
  let isResponsive = true
  window.on('unresponsive', () => {
    if (!isResponsive) return
    isResponsive = false
    logToMainPage('Renderer became unresponsive')
    reportWarning('Renderer unresponsive')
  })
  window.on('responsive', () => {
    isResponsive = true
    logToMainPage('Renderer became responsive again')
  })
  const reportMove = () => mainWindowEvents.emit('moved')
  // Electron has no `moved` event on Linux.
  if (machine.platform === 'linux') window.on('move', reportMove)
  else window.on('moved', reportMove)
  window.on('query-session-end', event => mainWindowEvents.emit('sessionEnding', event))
  window.on('close', event => {
    event.preventDefault()
    app.quit()
  })
  window.on('closed', () => {
    mainWindow = undefined
  })
}

function watchPage(page: WebContents): void {
  setLogTarget(line => {
    const hasPage = mainWindow !== undefined && !page.isDestroyed()
    if (hasPage) sendToPage(page, 'shell-log', line)
    return hasPage
  })
  page.on('did-navigate', () => mainWindowEvents.emit('pageUnloaded'))
  page.on('render-process-gone', () => mainWindowEvents.emit('pageUnloaded'))
  page.on('did-finish-load', () => mainWindowEvents.emit('loaded'))

  const { session } = page
  session.setPermissionRequestHandler(async (_page, permission, callback) =>
    callback(permission === 'media' && (await requestMicrophonePermission())),
  )
  // Electron calls this for permissions that need no request, and for `navigator.permissions.query`. The user can
  // select a speaker even if the microphone is denied.
  session.setPermissionCheckHandler(
    (_page, permission) =>
      (permission === 'media' && !isMicrophoneDenied()) || permission === 'speaker-selection',
  )
  const serviceHosts = [...deployment.apiHosts, ...deployment.gateways.map(({ host }) => host)]
  const serviceFilter = { urls: serviceHosts.map(host => `*://${host}/*`) }
  session.webRequest.onBeforeSendHeaders(serviceFilter, ({ url, requestHeaders }, callback) =>
    callback({
      requestHeaders: { ...requestHeaders, Origin: getWebAppOrigin(url, deployment) },
    }),
  )
  session.webRequest.onHeadersReceived(serviceFilter, ({ responseHeaders = {} }, callback) =>
    callback({ responseHeaders: withAllowOriginHeader(responseHeaders, pageOrigin) }),
  )
}

/** Shows and focuses the main window, in front of other programs. */
export function focusMainWindow(): void {
  const window = mainWindow
  if (!window) return
  const isWindows = machine.platform === 'win32'
  if (!isWindows) app.focus({ steal: true })
  if (window.isMinimized()) window.restore()
  // Windows lets no program put itself in front of others, except with a window that is always on top.
  if (isWindows) window.setAlwaysOnTop(true)
  window.show()
  if (!isWindows) window.moveTop()
  window.focus()
  if (isWindows) setTimeout(() => window.isDestroyed() || window.setAlwaysOnTop(false), 100)
}
