// The small window that floats above other programs while somebody calls or writes.
import { type BrowserWindow, type Display, screen, type WebContents } from 'electron'
import { WINDOW_ANCHORS, type WindowAnchor, type WindowSize } from '../bridge/popup-window'
import { isDebugMode, pageOrigin } from './installation'
import { log } from './log'
import { machine } from './machine'
import { getMainWindow, mainWindowEvents, tellMainPage } from './main-window'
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
/** Set while the display is too low for the height that the user wants. */
let reducedHeight: { wanted: number; actual: number } | undefined

/** The popup goes where the person works, and where they want it. */
export function followMainWindow(): void {
  mainWindowEvents.on('moved', followPointer)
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
    // By default all pages of an origin are zoomed together, and the popup's width is fixed.
    webPreferences: { zoomMode: 'isolated' },
  })
  popup = window
  window.setAlwaysOnTop(true, 'floating')
  // Without the option macOS would activate the app.
  window.setVisibleOnAllWorkspaces(true, { skipTransformProcessType: true })
  // A page begins with the zoom of its origin.
  window.webContents.on('dom-ready', () => window.webContents.setZoomFactor(1))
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
  await loadAnchor()
  placePopup(height)
  if (isDebugMode && !window.isDestroyed()) window.webContents.openDevTools()
  return window
}

// --- showing and hiding -----------------------------------------------------------------------------------

/** Leaves the focus with the program that has it. */
export function showPopup(): Promise<void> {
  return attempt('showing popup window', () => {
    if (!popup) return
    if (!popup.isVisible()) placePopup()
    popup.showInactive()
    popup.setAlwaysOnTop(true, 'floating')
  })
}

export async function hidePopup(): Promise<void> {
  await attempt('hiding popup window', () => {
    const main = getMainWindow()
    if (!popup?.isVisible() || !main) return
    if (popup.isFocused()) popup.blur()
    // macOS activates the next window of the app, unless that can't have the focus. On Windows the call itself would
    // activate another program.
    const keepsBack = machine.platform === 'darwin' && !main.isFocused()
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

/** The width is fixed. */
export async function resizePopup({ height }: WindowSize): Promise<void> {
  if (await getOrCreatePopupWindow()) placePopup(Math.round(height))
}

/** Stores the height that the user gave the popup. One that is owed to a low display isn't theirs. */
export function savePopupSize(size: WindowSize): void {
  if (getWantedHeight(size.height) === size.height) {
    tellMainPage('set-popup-dimensions-in-localstorage', size)
  }
}

export async function getPopupHeight(): Promise<number> {
  try {
    const height = (await getOrCreatePopupWindow())?.getSize()[1]
    return height === undefined ? HEIGHT.usual : getWantedHeight(height)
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
  return clampHeight(Math.round(height))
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
  placePopup()
}

/** Moves the popup to the display with the mouse pointer, unless it is there already. */
function followPointer(): void {
  if (!popup) return
  const bounds = popup.getBounds()
  const centre = {
    x: Math.floor(bounds.x + bounds.width / 2),
    y: Math.floor(bounds.y + bounds.height / 2),
  }
  if (screen.getDisplayNearestPoint(centre).id !== getPointerDisplay().id) placePopup()
}

/** Anchors the popup to the display with the mouse pointer, no higher than there is room for. */
function placePopup(height?: number): void {
  if (!popup || popup.isDestroyed() || !getMainWindow()) return
  const { workArea } = getPointerDisplay()
  const wanted = clampHeight(height ?? getWantedHeight(popup.getBounds().height))
  const actual = Math.min(wanted, workArea.height - 2 * DISTANCE_FROM_EDGES)
  reducedHeight = actual < wanted ? { wanted, actual } : undefined
  const size = { width: WIDTH, height: actual }
  popup.setBounds({ ...findPlace(workArea, size, anchor, DISTANCE_FROM_EDGES), ...size })
}

function getPointerDisplay(): Display {
  return screen.getDisplayNearestPoint(screen.getCursorScreenPoint())
}

/** Returns the height to go back to from `height`. The user may have changed it since the popup was placed. */
function getWantedHeight(height: number): number {
  // A system that scales pixels may have rounded the reduced height.
  return reducedHeight && Math.abs(height - reducedHeight.actual) <= 1 ? reducedHeight.wanted : height
}

function clampHeight(height: number): number {
  return Math.min(HEIGHT.most, Math.max(HEIGHT.least, height))
}
