// The small window that floats above other programs while somebody calls or writes.
import { type BrowserWindow, screen, type WebContents } from 'electron'
import { WINDOW_ANCHORS, type WindowAnchor, type WindowSize } from '../bridge/popup-window'
import { isDebugMode, pageOrigin } from './installation'
import { log } from './log'
import { getMainWindow, mainWindowEvents } from './main-window'
import { findPlace } from './placement'
import { awaitLoad, createWindow } from './windows'

const WIDTH = 417
const HEIGHT = { least: 80, usual: 739, most: 800 }
const DISTANCE_FROM_EDGES = 20

let popup: BrowserWindow | undefined
/** Which of its two pages the popup shows, and which it is to show from its next hiding on. */
let isLean = false
let isLeanWanted = false
let anchor: WindowAnchor = 'topRight'

/** The popup goes where the person works, and where they want it. */
export function followMainWindow(): void {
  mainWindowEvents.on('moved', () => positionPopup())
  mainWindowEvents.on('loaded', loadAnchor)
}

export function getPopupWindow(): BrowserWindow | undefined {
  return popup
}

/** Hidden at first. None when another popup has taken its place before its page had loaded. */
async function getOrCreatePopupWindow(): Promise<BrowserWindow | undefined> {
  if (popup) return popup
  isLean = isLeanWanted
  const window = createWindow('popup', {
    width: WIDTH,
    minWidth: WIDTH,
    maxWidth: WIDTH,
    height: HEIGHT.usual,
    minHeight: HEIGHT.least,
    maxHeight: HEIGHT.most,
    show: false,
    frame: false,
    autoHideMenuBar: true,
    fullscreenable: false,
    maximizable: false,
    minimizable: false,
    skipTaskbar: true,
    // On macOS the first click of somebody who works in another program would be lost.
    acceptFirstMouse: true,
    hiddenInMissionControl: true,
    title: 'Vantri Popup',
  })
  popup = window
  window.setAlwaysOnTop(true, 'floating')
  window.setVisibleOnAllWorkspaces(true)
  // Its keys close any window that has the focus, but the next caller needs this one. The shell lets go of it first.
  window.on('close', event => {
    if (popup !== window) return
    event.preventDefault()
    hidePopup()
  })
  window.on('closed', () => {
    if (popup === window) popup = undefined
  })
  await awaitLoad(window.loadURL(`${pageOrigin}/${isLean ? 'popup.html' : 'popup'}`), window)
  if (popup !== window || window.isDestroyed()) return undefined
  log('Popup window created')
  const height = await readSavedHeight(window.webContents)
  if (height && !window.isDestroyed()) window.setSize(WIDTH, height)
  await loadAnchor()
  positionPopup(true)
  if (isDebugMode && !window.isDestroyed()) window.webContents.openDevTools()
  return window
}

// --- showing and hiding -----------------------------------------------------------------------------------

/** Leaves the focus with the program that has it. */
export function showPopup(): Promise<void> {
  return attempt('showing popup window', () => {
    if (!popup) return
    if (!popup.isVisible()) positionPopup(true)
    popup.showInactive()
    popup.setAlwaysOnTop(true, 'floating')
  })
}

export async function hidePopup(): Promise<void> {
  await attempt('hiding popup window', () => {
    const main = getMainWindow()
    if (!popup?.isVisible() || !main) return
    if (popup.isFocused()) popup.blur()
    // The system gives the focus to the next window of the program, unless that cannot have it.
    const keepsBack = !main.isFocused()
    if (keepsBack) main.setFocusable(false)
    popup.hide()
    if (keepsBack) main.setFocusable(true)
  })
  await attempt('replacing popup window', () => replaceOutdatedPopup() && getOrCreatePopupWindow())
}

export function togglePopup(): Promise<void> {
  return attempt('toggling popup window', () => (popup?.isVisible() ? hidePopup() : showPopup()))
}

/** Whoever asked for it goes on, and support finds the failure by its words. */
async function attempt(what: string, run: () => unknown): Promise<void> {
  try {
    await run()
  } catch (error) {
    log(`Error ${what}: ${error}`)
  }
}

function closePopup(): void {
  const window = popup
  if (!window) return
  popup = undefined
  if (window.isFocused()) window.blur()
  window.hide()
  setTimeout(() => window.isDestroyed() || window.close(), 50)
}

// --- the person's choices ---------------------------------------------------------------------------------

/** The main page's answer to what the person wants of the popup. Tells whether there was none until now. */
export async function applyPopupSettings(text: string): Promise<boolean> {
  let isWanted = true
  try {
    const { callPopEnabled, leanPopup } = JSON.parse(text || '{}')
    isWanted = callPopEnabled ?? true
    isLeanWanted = leanPopup === true
  } catch (error) {
    console.error('Failed to read the popup settings:', error)
  }
  if (!isWanted) {
    closePopup()
    return false
  }
  const isNew = !popup
  replaceOutdatedPopup()
  await getOrCreatePopupWindow()
  return isNew
}

/** A popup on the screen keeps its page; a hidden one with the other page makes room. */
function replaceOutdatedPopup(): boolean {
  const window = popup
  if (!window || isLean === isLeanWanted || window.isVisible()) return false
  popup = undefined
  window.destroy()
  return true
}

export async function resizePopup({ width, height }: WindowSize): Promise<void> {
  const window = await getOrCreatePopupWindow()
  window?.setSize(Math.round(width), Math.round(height))
  positionPopup(true)
}

export async function getPopupHeight(): Promise<number> {
  try {
    return (await getOrCreatePopupWindow())?.getSize()[1] ?? HEIGHT.usual
  } catch {
    return HEIGHT.usual
  }
}

/** What the pages keep in their storage, which is the same for all of them. */
async function readStored(page: WebContents, key: string, what: string): Promise<Record<string, unknown>> {
  if (page.isDestroyed()) return {}
  try {
    const text = await page.executeJavaScript(`localStorage.getItem(${JSON.stringify(key)})`)
    return Object(JSON.parse(text ?? '{}'))
  } catch (error) {
    log(`Error loading ${what} from storage: ${error}`)
    return {}
  }
}

async function readSavedHeight(page: WebContents): Promise<number | undefined> {
  const { windowDimensions } = await readStored(page, 'popupSettings', 'popup dimensions')
  const { width, height } = Object(windowDimensions)
  if (typeof width !== 'number' || typeof height !== 'number') return undefined
  return Math.min(HEIGHT.most, Math.max(HEIGHT.least, Math.round(height)))
}

async function loadAnchor(): Promise<void> {
  const page = getMainWindow()?.webContents
  if (!page) return
  const { popup: settings } = await readStored(page, 'app-settings', 'popup position')
  const { position = 'topRight' } = Object(settings)
  const known = WINDOW_ANCHORS.find(name => name === position)
  if (known) anchor = known
  else console.error(`Invalid position value provided: ${position}`)
}

// --- its place --------------------------------------------------------------------------------------------

export function setPopupAnchor(chosen: WindowAnchor): void {
  anchor = chosen
  positionPopup(true)
}

/** Puts the popup on the display with the mouse pointer; one that is there already stays, unless it must move. */
function positionPopup(mustMove = false): void {
  if (!popup || !getMainWindow()) return
  const display = screen.getDisplayNearestPoint(screen.getCursorScreenPoint())
  const bounds = popup.getBounds()
  const centre = {
    x: Math.floor(bounds.x + bounds.width / 2),
    y: Math.floor(bounds.y + bounds.height / 2),
  }
  if (!mustMove && screen.getDisplayNearestPoint(centre).id === display.id) return
  const { x, y } = findPlace(display.workArea, bounds, anchor, DISTANCE_FROM_EDGES)
  popup.setPosition(x, y)
}
