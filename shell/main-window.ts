// The window that shows the whole app. Whoever closes it quits.
import { EventEmitter } from 'node:events'
import { app, type BrowserWindow, type WebContents } from 'electron'
import type { ShellNotice, ShellValues } from '../bridge/all-messages'
import { allowOrigin, findWebAppOrigin } from './api-origin'
import { reportWarning } from './crash-reports'
import { deployment, isDebugMode, pageOrigin } from './installation'
import { isEnding } from './life'
import { forwardLog, log } from './log'
import { machine } from './machine'
import { tellPage } from './messages'
import { isMicrophoneRefused, requestMicrophonePermission } from './microphone'
import { awaitLoad, createWindow } from './windows'

interface MainWindowEvents {
  /** What ran in the window runs no more: another page has begun, or the same one anew, or it has crashed. */
  pageGone: []
  loaded: []
  moved: []
  /** The system is about to shut down, or to sign the person out. */
  sessionEnding: [event: { preventDefault(): void }]
}

export const mainWindowEvents = new EventEmitter<MainWindowEvents>()

let mainWindow: BrowserWindow | undefined

export function getMainWindow(): BrowserWindow | undefined {
  return mainWindow
}

export function tellMainPage<Name extends ShellNotice>(name: Name, ...values: ShellValues<Name>): void {
  tellPage(mainWindow?.webContents, name, ...values)
}

/** Comes back once the page has loaded, unless the window was there already. No window is created during a quit. */
export async function getOrCreateMainWindow(): Promise<BrowserWindow | undefined> {
  if (mainWindow) return mainWindow
  if (isEnding() || !app.isReady()) return undefined
  const window = createWindow('main', {
    width: 1280,
    height: 720,
    minWidth: 500,
    minHeight: 300,
    title: 'Vantri Vavov',
  })
  mainWindow = window
  followWindow(window)
  followPage(window.webContents)
  const load = window.loadURL(pageOrigin)
  requestMicrophonePermission()
  await awaitLoad(load, window)
  if (window.isDestroyed()) return undefined
  if (isDebugMode) window.webContents.openDevTools()
  return window
}

function followWindow(window: BrowserWindow): void {
  let isResponsive = true
  window.on('unresponsive', () => {
    if (!isResponsive) return
    isResponsive = false
    log('Renderer became unresponsive')
    reportWarning('Renderer unresponsive')
  })
  window.on('responsive', () => {
    isResponsive = true
    log('Renderer became responsive again')
  })
  const reportMove = () => mainWindowEvents.emit('moved')
  // Linux doesn't report the end of a move.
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

function followPage(page: WebContents): void {
  forwardLog(line => {
    const isThere = mainWindow !== undefined && !page.isDestroyed()
    if (isThere) tellPage(page, 'shell-log', line)
    return isThere
  })
  page.on('did-navigate', () => mainWindowEvents.emit('pageGone'))
  page.on('render-process-gone', () => mainWindowEvents.emit('pageGone'))
  page.on('did-finish-load', () => mainWindowEvents.emit('loaded'))

  const { session } = page
  session.setPermissionRequestHandler(async (_page, permission, answer) =>
    answer(permission === 'media' && (await requestMicrophonePermission())),
  )
  // What a page may do without a request, and what it reads about its permissions. Choosing a speaker needs the second
  // one where the microphone is refused.
  session.setPermissionCheckHandler(
    (_page, permission) =>
      (permission === 'media' && !isMicrophoneRefused()) || permission === 'speaker-selection',
  )
  const service = { urls: deployment.apiHosts.map(host => `*://${host}/*`) }
  session.webRequest.onBeforeSendHeaders(service, ({ url, requestHeaders }, proceed) =>
    proceed({
      requestHeaders: { ...requestHeaders, Origin: findWebAppOrigin(url, deployment.webAppOrigin) },
    }),
  )
  session.webRequest.onHeadersReceived(service, ({ responseHeaders = {} }, proceed) =>
    proceed({ responseHeaders: allowOrigin(responseHeaders, pageOrigin) }),
  )
}

/** Brings the window in front of every other program's. */
export function focusMainWindow(): void {
  const window = mainWindow
  if (!window) return
  const isWindows = machine.platform === 'win32'
  if (!isWindows) app.focus({ steal: true })
  if (window.isMinimized()) window.restore()
  // Windows lets no program take the front, unless its window stands above all others.
  if (isWindows) window.setAlwaysOnTop(true)
  window.show()
  if (!isWindows) window.moveTop()
  window.focus()
  if (isWindows) setTimeout(() => window.isDestroyed() || window.setAlwaysOnTop(false), 100)
}
