// Replaces Electron's `BrowserWindow`. Position, state and focus of the windows are stored here and applied to the
// windows of Chromium.
import { EventEmitter } from 'node:events'
import type {
  BrowserWindowConstructorOptions,
  BrowserWindow as ElectronWindow,
  Rectangle,
  VisibleOnAllWorkspacesOptions,
} from 'electron'
import { app, existingWindows } from './app'
import type { WindowState } from './chromium/page'
import { makeMethodsThrow } from './destroyed-object'
import { emitAndCheckIfAllowed } from './preventable-events'
import { platform, settings } from './program'
import { screen } from './screen'
import { WebContents } from './web-contents'

type SupportedFunction =
  | 'id'
  | 'loadURL'
  | 'loadFile'
  | 'reload'
  | 'close'
  | 'destroy'
  | 'isDestroyed'
  | 'show'
  | 'showInactive'
  | 'hide'
  | 'isVisible'
  | 'focus'
  | 'blur'
  | 'isFocused'
  | 'setFocusable'
  | 'isFocusable'
  | 'moveTop'
  | 'minimize'
  | 'restore'
  | 'isMinimized'
  | 'maximize'
  | 'unmaximize'
  | 'isMaximized'
  | 'setFullScreen'
  | 'isFullScreen'
  | 'getBounds'
  | 'setBounds'
  | 'getSize'
  | 'setSize'
  | 'getContentSize'
  | 'setContentSize'
  | 'getPosition'
  | 'setPosition'
  | 'center'
  | 'setMinimumSize'
  | 'getMinimumSize'
  | 'setMaximumSize'
  | 'getMaximumSize'
  | 'setAlwaysOnTop'
  | 'isAlwaysOnTop'
  | 'flashFrame'
  | 'getTitle'
  | 'setTitle'
  | 'setVisibleOnAllWorkspaces'
  | 'setHiddenInMissionControl'
  | 'setSkipTaskbar'
  | 'setMenu'
  | 'removeMenu'
  | 'setMenuBarVisibility'
  | 'setAutoHideMenuBar'
  | 'setIcon'
  | 'setProgressBar'

interface Options extends BrowserWindowConstructorOptions {
  /** The existing page, if another page has opened this window. */
  webContents?: WebContents
}

const windows = new Set<BrowserWindow>()
let focused: BrowserWindow | undefined
let lastId = 0
/** Whether the system has activated another program than the one that the user last worked in. */
let isOtherProgramInFront = false

/**
 * Returns whose window is in front: that of `this` program, of the program that the user has `selected`, or of an
 * `other` program that the system has activated.
 */
export function classifyForegroundProgram(): 'this' | 'selected' | 'other' {
  if (focused) return 'this'
  return isOtherProgramInFront ? 'other' : 'selected'
}

export class BrowserWindow extends EventEmitter implements Pick<ElectronWindow, SupportedFunction> {
  static getAllWindows = () => [...windows]
  static getFocusedWindow = () => focused ?? null
  static fromId = (id: number) => BrowserWindow.getAllWindows().find(window => window.id === id) ?? null
  static fromWebContents = (contents: WebContents) =>
    BrowserWindow.getAllWindows().find(window => window.webContents === contents) ?? null

  readonly id = ++lastId
  readonly webContents: WebContents
  /** Whether the window is flashing to get the user's attention. */
  flashing = false
  /** The progress bar on the icon, from 0 to 1. Negative values hide it. */
  progress = -1
  #bounds: Rectangle
  #minimumSize: number[]
  #maximumSize: number[]
  #title: string
  #visible: boolean
  #focusable: boolean
  #alwaysOnTop: boolean
  #state: WindowState = 'normal'
  #destroyed = false
  /**
   * Without a screen, a window that was never shown renders its page as visible, unless `paintWhenInitiallyHidden` is
   * off.
   */
  #rendersWhileHidden: boolean
  #isUpdateScheduled = false

  constructor(options: Options = {}) {
    super()
    if (!app.isReady()) throw new Error('Cannot create BrowserWindow before app is ready')
    const { width = 800, height = 600, minWidth = 0, minHeight = 0, maxWidth = 0, maxHeight = 0 } = options
    this.#minimumSize = [minWidth, minHeight]
    this.#maximumSize = [maxWidth, maxHeight]
    this.#title = options.title ?? app.name
    this.#visible = options.show ?? true
    this.#focusable = options.focusable ?? true
    this.#alwaysOnTop = options.alwaysOnTop ?? false
    this.#rendersWhileHidden = settings.headless && options.paintWhenInitiallyHidden !== false
    const { workArea } = screen.getPrimaryDisplay()
    this.#bounds = this.#limitSize({
      x: options.x ?? workArea.x + Math.round((workArea.width - width) / 2),
      y: options.y ?? workArea.y + Math.round((workArea.height - height) / 2),
      width,
      height,
    })
    const pageOptions = {
      preload: options.webPreferences?.preload,
      zoomMode: options.webPreferences?.zoomMode,
      bounds: this.#bounds,
      minimized: this.#isRenderedHidden,
    }
    this.webContents = options.webContents ?? new WebContents(pageOptions)
    this.#watchContents()
    windows.add(this)
    existingWindows.add(this)
    this.#scheduleUpdate()
    if (this.#visible) this.focus()
    app.emit('browser-window-created', {}, this)
  }

  loadURL(url: string): Promise<void> {
    return this.webContents.loadURL(url)
  }
  loadFile(path: string): Promise<void> {
    return this.webContents.loadURL(`file://${path}`)
  }
  reload(): void {
    this.webContents.reload()
  }

  // --- closing --------------------------------------------------------------------------------------------

  close(): void {
    if (!emitAndCheckIfAllowed(this, 'close')) app.cancelQuit()
    else setImmediate(() => this.#destroyed || this.destroy())
  }

  destroy(): void {
    if (this.#destroyed) return
    this.#destroyed = true
    windows.delete(this)
    if (focused === this) this.#focusNextWindow()
    this.webContents.destroy()
    this.emit('closed')
    makeMethodsThrow(this)
    app.handleWindowClosed(this)
  }

  isDestroyed(): boolean {
    return this.#destroyed
  }

  // --- visibility and focus -------------------------------------------------------------------------------

  show(): void {
    this.showInactive()
    this.focus()
  }

  showInactive(): void {
    if (this.#visible) return
    this.#visible = true
    this.#rendersWhileHidden = false
    this.#scheduleUpdate()
    this.emit('show')
  }

  hide(): void {
    if (!this.#visible) return
    this.#visible = false
    this.#scheduleUpdate()
    this.emit('hide')
    // macOS then focuses the next window of this program, even if another program is in front.
    if (focused === this || (!focused && platform === 'darwin')) this.#focusNextWindow()
  }

  isVisible(): boolean {
    return this.#visible
  }

  focus(): void {
    if (this.#visible && this.#focusable && this.#state !== 'minimized') moveFocus(this)
  }
  blur(): void {
    if (focused === this) moveFocus(undefined)
  }
  isFocused(): boolean {
    return focused === this
  }
  setFocusable(focusable: boolean): void {
    this.#focusable = focusable
    // On Windows this activates the window behind this one, whichever program is focused.
    if (focusable || platform !== 'win32' || !this.#visible) return
    moveFocus(undefined)
    isOtherProgramInFront = true
  }
  isFocusable(): boolean {
    return this.#focusable
  }
  moveTop(): void {}

  #focusNextWindow(): void {
    moveFocus(BrowserWindow.getAllWindows().find(window => window !== this && window.#canHaveFocus))
  }

  get #canHaveFocus(): boolean {
    return this.#visible && this.#focusable && this.#state !== 'minimized'
  }

  // --- state ----------------------------------------------------------------------------------------------

  minimize(): void {
    this.#setState('minimized', 'minimize')
    if (focused === this) moveFocus(undefined)
  }
  restore(): void {
    if (this.#state === 'minimized') this.#setState('normal', 'restore')
  }
  isMinimized(): boolean {
    return this.#state === 'minimized'
  }
  maximize(): void {
    this.#setState('maximized', 'maximize')
  }
  unmaximize(): void {
    if (this.#state === 'maximized') this.#setState('normal', 'unmaximize')
  }
  isMaximized(): boolean {
    return this.#state === 'maximized'
  }
  setFullScreen(on: boolean): void {
    if (on) this.#setState('fullscreen', 'enter-full-screen')
    else if (this.isFullScreen()) this.#setState('normal', 'leave-full-screen')
  }
  isFullScreen(): boolean {
    return this.#state === 'fullscreen'
  }

  #setState(state: WindowState, event: string): void {
    if (state === this.#state) return
    this.#state = state
    this.#scheduleUpdate()
    this.emit(event)
  }

  // --- position and size ----------------------------------------------------------------------------------

  getBounds(): Rectangle {
    return { ...this.#bounds }
  }

  setBounds(newBounds: Partial<Rectangle>): void {
    const before = this.#bounds
    const target = { ...before, ...newBounds }
    // Windows scales a window again that moves to a display with another scale.
    const getScale = (area: Rectangle) => screen.getDisplayMatching(area).scaleFactor
    const scale = platform === 'win32' ? getScale(target) / getScale(before) : 1
    const scaledSize = {
      width: Math.round(target.width * scale),
      height: Math.round(target.height * scale),
    }
    this.#bounds = this.#limitSize({ ...target, ...scaledSize })
    const { x, y, width, height } = this.#bounds
    this.#scheduleUpdate()
    if (width !== before.width || height !== before.height) this.#emitAll('resize', 'resized')
    if (x !== before.x || y !== before.y) this.#emitAll('move', ...(platform === 'linux' ? [] : ['moved']))
  }

  getSize(): number[] {
    return [this.#bounds.width, this.#bounds.height]
  }
  setSize(width: number, height: number): void {
    this.setBounds({ width, height })
  }
  getContentSize(): number[] {
    return this.getSize()
  }
  setContentSize(width: number, height: number): void {
    this.setSize(width, height)
  }
  getPosition(): number[] {
    return [this.#bounds.x, this.#bounds.y]
  }
  setPosition(x: number, y: number): void {
    if (!Number.isInteger(x) || !Number.isInteger(y))
      throw new TypeError('Error processing argument, conversion failure')
    this.setBounds({ x, y })
  }
  center(): void {
    const { workArea } = screen.getDisplayMatching(this.#bounds)
    const { width, height } = this.#bounds
    this.setPosition(
      workArea.x + Math.round((workArea.width - width) / 2),
      workArea.y + Math.round((workArea.height - height) / 2),
    )
  }

  setMinimumSize(width: number, height: number): void {
    this.#minimumSize = [width, height]
  }
  getMinimumSize(): number[] {
    return this.#minimumSize
  }
  setMaximumSize(width: number, height: number): void {
    this.#maximumSize = [width, height]
  }
  getMaximumSize(): number[] {
    return this.#maximumSize
  }

  #limitSize({ x, y, width, height }: Rectangle): Rectangle {
    const limit = (size: number, axis: number) =>
      Math.max(this.#minimumSize[axis] ?? 0, Math.min(size, this.#maximumSize[axis] || size))
    return { x, y, width: limit(width, 0), height: limit(height, 1) }
  }

  #emitAll(...events: string[]): void {
    for (const event of events) if (!this.#destroyed) this.emit(event)
  }

  // --- other properties -----------------------------------------------------------------------------------

  setAlwaysOnTop(onTop: boolean): void {
    this.#alwaysOnTop = onTop
    this.emit('always-on-top-changed', {}, onTop)
  }
  isAlwaysOnTop(): boolean {
    return this.#alwaysOnTop
  }
  flashFrame(flashing: boolean): void {
    this.flashing = flashing
  }
  getTitle(): string {
    return this.#title
  }
  setTitle(title: string): void {
    this.#title = title
  }
  setVisibleOnAllWorkspaces(_visible: boolean, options: VisibleOnAllWorkspacesOptions = {}): void {
    // Without this option, macOS changes the type of the process, which activates the program.
    if (platform === 'darwin' && !options.skipTransformProcessType && !focused) this.#focusNextWindow()
  }
  setHiddenInMissionControl(): void {}
  setSkipTaskbar(): void {}
  setMenu(): void {}
  removeMenu(): void {}
  setMenuBarVisibility(): void {}
  setAutoHideMenuBar(): void {}
  setIcon(): void {}
  setProgressBar(fraction: number): void {
    this.progress = fraction
  }

  // --- Chromium -------------------------------------------------------------------------------------------

  get #isRenderedHidden(): boolean {
    return !this.#visible && !this.#rendersWhileHidden
  }

  /** Applies position and state to Chromium's window, once after all synchronous changes. */
  #scheduleUpdate(): void {
    if (this.#isUpdateScheduled) return
    this.#isUpdateScheduled = true
    queueMicrotask(() => {
      this.#isUpdateScheduled = false
      if (!this.#destroyed)
        this.webContents.page.setBounds(this.#bounds, this.#isRenderedHidden ? 'minimized' : this.#state)
    })
  }

  #watchContents(): void {
    const contents = this.webContents
    contents.once('did-finish-load', () => this.emit('ready-to-show'))
    contents.on('did-navigate', () => contents.page.focus(focused === this))
    contents.on('focus-changed', (hasFocus: boolean) => {
      if (hasFocus) moveFocus(this)
      else this.blur()
    })
    contents.on('page-title-updated', (_event, title: string) => {
      if (emitAndCheckIfAllowed(this, 'page-title-updated', {}, title, true)) this.#title = title
    })
    contents.on('page-closed', () => {
      if (emitAndCheckIfAllowed(this, 'close')) this.destroy()
      else setTimeout(() => this.#destroyed || this.#reopen(), REOPEN_DELAY_MS)
    })
    contents.openChildWindow = (child, options) => {
      const window = new BrowserWindow({ ...options, webContents: child })
      contents.emit('did-create-window', window, { url: child.getURL(), options })
    }
  }

  /** Opens Chromium's window again after the user has closed it, because the program prevents closing. */
  #reopen(): void {
    this.webContents.reopenPage()
    this.#scheduleUpdate()
  }
}

const REOPEN_DELAY_MS = 1500

function moveFocus(next: BrowserWindow | undefined): void {
  if (next === focused) return
  isOtherProgramInFront = false
  const before = focused
  focused = next
  for (const [window, event] of [
    [before, 'blur'],
    [next, 'focus'],
  ] as const) {
    if (!window || window.isDestroyed()) continue
    window.webContents.page.focus(window === next)
    window.emit(event)
    app.emit(`browser-window-${event}`, {}, window)
  }
  if (next) next.flashing = false
}
